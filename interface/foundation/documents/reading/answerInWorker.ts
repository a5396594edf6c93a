/*
 * Answers each message a worker receives with one message back, holding either the value or the
 * failure as text.
 */
import type { WorkerAnswer } from "./askWorker.ts"

/** The worker's end of `askWorker`. */
export function answerInWorker<Request>(answer: (request: Request) => Promise<unknown>): void {
  addEventListener("message", async ({ data }: MessageEvent<Request>) => {
    // A rejection must become an answer too, or `askWorker` would wait until its time runs out.
    const outcome = await answer(data).then(
      (value): WorkerAnswer => ({ value }),
      (error: unknown): WorkerAnswer => ({ failure: String(error) }),
    )
    postMessage(outcome)
  })
}
