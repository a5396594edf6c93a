/** One run at a time: who asks during a run shares it, with its answer or its failure. */
export function singleFlight<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let running: Promise<Result> | null = null
  return () =>
    (running ??= run().finally(() => {
      running = null
    }))
}
