/** The colours offered for a task's bar, in the order of the swatches. */
export const BAR_PALETTE: readonly { nom: string; couleur: string }[] = [
  { nom: "Bleu", couleur: "#3b82f6" },
  { nom: "Vert", couleur: "#16a34a" },
  { nom: "Violet", couleur: "#7c3aed" },
  { nom: "Rouge", couleur: "#dc2626" },
  { nom: "Turquoise", couleur: "#0d9488" },
  { nom: "Rose", couleur: "#db2777" },
  { nom: "Jaune", couleur: "#ca8a04" },
  { nom: "Indigo", couleur: "#4f46e5" },
  { nom: "Brun", couleur: "#a16207" },
  { nom: "Cyan", couleur: "#0891b2" },
  { nom: "Olive", couleur: "#65a30d" },
  { nom: "Ardoise", couleur: "#64748b" },
]

/**
 * Accepts "#" and six hexadecimal digits in either case: "#3B82F6" passes, "#fff" and "bleu"
 * don't. The colour needn't be in `BAR_PALETTE`, so a search there can still find nothing.
 */
export function isBarColour(value: unknown): value is string {
  return typeof value === "string" && /^#[0-9a-f]{6}$/i.test(value)
}
