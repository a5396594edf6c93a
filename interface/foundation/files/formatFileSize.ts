/**
 * Writes a byte count as a French label, in Ko below `MEGABYTE` and in Mo from there on.
 */
export const MEGABYTE = 1024 * 1024

/** « 12 Ko », « 1,5 Mo ». */
export function formatFileSize(bytes: number): string {
  // 1536 bytes are 1.5, rounded to 2; 0 is raised to 1, so no file reads as 0 Ko.
  if (bytes < MEGABYTE) return `${Math.max(1, Math.round(bytes / 1024))} Ko`
  return `${(bytes / MEGABYTE).toFixed(1).replace(".", ",")} Mo`
}
