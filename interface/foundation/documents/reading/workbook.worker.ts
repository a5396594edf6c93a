/*
 * Worker that answers a workbook with its sheets; the extension tells a CSV from the rest.
 */
import { answerInWorker } from "./answerInWorker.ts"
import { readWorkbook } from "./readWorkbook.ts"

answerInWorker(async ({ blob, extension }: { blob: Blob; extension: string }) =>
  readWorkbook(new Uint8Array(await blob.arrayBuffer()), extension),
)
