/** What stands for a value that is not there, in every screen and document. */
export const MISSING = "—"
