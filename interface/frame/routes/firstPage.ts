const shown = Promise.withResolvers<void>()
// A service that doesn't answer holds only its own page up.
setTimeout(shown.resolve, 3_000)

/** What nobody looks for at once waits for it: fetching and running it would hold the first page up. */
export const firstPageShown = shown.promise

export function tellFirstPageShown(): void {
  shown.resolve()
}
