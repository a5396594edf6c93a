/**
 * Draws a label as a pill whose tone is directly its CSS class.
 */
export type Tone = "p-neutral" | "p-info" | "p-warn" | "p-ok" | "p-bad" | "p-accent" | "p-muted"

export interface PillValue {
  /** Its tone. */
  c: Tone
  l: string
}

export function StatusPill({ p }: { p: PillValue }) {
  return <span className={`pill ${p.c}`}>{p.l}</span>
}
