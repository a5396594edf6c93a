/** A text as searches compare it: without accents, ligatures or capitals, « Gros Œuvre » is « gros oeuvre ». */
export function foldAccents(text: string): string {
  return text
    .normalize("NFD")
    .replace(/[\u0300-\u036f]+/g, "")
    .toLowerCase()
    .replaceAll("œ", "oe")
    .replaceAll("æ", "ae")
}
