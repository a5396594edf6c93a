/*
 * Worker that receives a presentation and answers with its slides' texts.
 */
import { answerInWorker } from "./answerInWorker.ts"
import { readSlides } from "./readSlides.ts"

answerInWorker(async (blob: Blob) => readSlides(new Uint8Array(await blob.arrayBuffer())))
