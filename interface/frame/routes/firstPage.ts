const shown = Promise.withResolvers<void>()

/** What nobody looks for at once waits for it: fetching and running it would hold the first page up. */
export const firstPageShown = shown.promise

export function tellFirstPageShown(): void {
  shown.resolve()
}
