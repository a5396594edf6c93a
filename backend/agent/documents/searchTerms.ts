import { foldAccents } from "#common/texts/foldAccents.ts"

/** A text as it is indexed and searched: « Lot 03 » and « LOT 3 » are the same words. */
export function searchForm(text: string): string {
  return foldAccents(text).replace(/\b0+(?=\d)/g, "")
}

const EMPTY_WORDS = new Set(
  `a ai as au aux avec c ca ce ceci cela celle celles celui ces cet cette ceux chez chaque ci comme comment d dans de des
  doit doivent donc du elle elles en entre es est et etait etaient ete etes etre eu eux fait faire faut il ils j je l la le
  les leur leurs lieu lequel laquelle lesquels lesquelles lui m ma mais me mes moi mon n ne nos notre nous on ont ou par pas peu
  peut peuvent plus pour pourquoi prevu prevue prevus prevues qu quand que quel quelle quelles quels qui quoi s sa sans se
  sera seront ses si soit son sont sous sur t ta te tes toi ton tous tout toute toutes tu un une va vers vos votre vous y
  bonjour merci stp svp cherche chercher cherches dis dire dit donne donner ecrit ecrite ecrits explique indique indiquer
  liste montre parle parler precise preciser retrouve retrouver sais savoir trouve trouver veux voudrais
  document documents dossier dossiers fichier fichiers endroit passage orvel`.split(/\s+/),
)

/** The roots of the words that a question is about: « les relevés d’étanchéité » gives `relev` and `etancheit`. */
export function searchTerms(question: string): string[] {
  const words = searchForm(question).match(/[\p{L}\p{N}]+/gu) ?? []
  return [...new Set(words.filter((word) => !EMPTY_WORDS.has(word)).map(rootOf))]
}

function rootOf(word: string): string {
  if (word.length < 4 || /\d/.test(word)) return word
  return word
    .replace(/(?<=eau)x$|s$/, "")
    .replace(/(?<!e)aux$|ai?l$/, "a")
    .replace(/(?<=....)r$/, "")
    .replace(/(?<=....)e+$/, "")
}

/** A long root stands for every word that begins so, a short one only for itself and its plural. */
export function isOpenRoot(term: string): boolean {
  return term.length > 3 && !/\d/.test(term)
}

/** Finds the words of these roots in a text in search form. */
export function termPattern(terms: string[]): RegExp {
  const words = terms.map((term) => (isOpenRoot(term) ? `${term}[\\p{L}\\p{N}]*` : `${term}s?`))
  return new RegExp(`(?<![\\p{L}\\p{N}])(?:${words.join("|")})(?![\\p{L}\\p{N}])`, "gu")
}

/** How many of the roots a text holds. */
export function countTerms(text: string, terms: string[]): number {
  const words = searchForm(text)
  return terms.filter((term) => termPattern([term]).test(words)).length
}
