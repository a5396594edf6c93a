/*
 * Worker that answers a Word document with HTML still to be cleaned.
 */
import { answerInWorker } from "./answerInWorker.ts"
import { readWord } from "./readWord.ts"

answerInWorker(async (blob: Blob) => readWord(new Uint8Array(await blob.arrayBuffer())))
