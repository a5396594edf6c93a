/** Changing the version asks every user for a new acceptance. */
export const TERMS_VERSION = "1.0"
export const TERMS_DATE = "2026-01-05"
