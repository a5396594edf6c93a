/** Some documents are made to keep a program busy for ever. */
const PATIENCE_MS = 30_000

export type WorkerAnswer = { value: unknown } | { failure: string }

/** Hands a request to a worker of its own, which ends with its answer, or when nobody waits for it any more. */
export async function askWorker<Answer>(
  worker: Worker,
  request: unknown,
  life: AbortSignal,
): Promise<Answer> {
  const { promise, resolve, reject } = Promise.withResolvers<Answer>()
  const patience = AbortSignal.any([life, AbortSignal.timeout(PATIENCE_MS)])
  patience.addEventListener("abort", () => reject(patience.reason as Error))
  worker.onerror = ({ message }) => reject(new Error(message || "La tâche de fond n’a pas pu s’exécuter"))
  worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) =>
    "value" in data ? resolve(data.value as Answer) : reject(new Error(data.failure))
  worker.postMessage(request)
  try {
    return await promise
  } finally {
    worker.terminate()
  }
}
