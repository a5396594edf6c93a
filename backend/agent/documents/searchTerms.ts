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
  document documents dossier dossiers fichier fichiers endroit passage orvel resume resumer synthese point
  combien temps encore dernier derniere derniers dernieres occupe occupent applique font paie paye type cote`.split(
    /\s+/,
  ),
)

/** A word of a question, as the roots that documents may write it with. */
export type Term = string[]

/** What people ask, and how the documents of a site put it. */
const OTHER_WORDS: Record<string, string[]> = {
  absent: ["excuse"],
  couvreur: ["couverture"],
  coute: ["montant", "prix"],
  cout: ["montant", "prix"],
  ep: ["eaux pluviales"],
  peintre: ["peinture"],
  prix: ["montant"],
  reunion: ["visite"],
  reunions: ["visite"],
}

/** The words that a question is about: « les relevés d’étanchéité » gives `relev` and `etancheit`. */
export function searchTerms(question: string): Term[] {
  const words: string[] = searchForm(question).match(/[\p{L}\p{N}]+/gu) ?? []
  const telling = [...new Set(words)].filter((word) => !EMPTY_WORDS.has(word))
  // Who does something on a site is a company.
  if (telling.length > 0 && words.includes("qui")) telling.push("entreprise")
  return telling.map((word) => [word, ...(OTHER_WORDS[word] ?? [])].map(rootOf))
}

function rootOf(word: string): string {
  if (word.length < 4 || /\d/.test(word)) return word
  return (
    word
      .replace(/(?<=eau)x$|s$/, "")
      // The plumber does the plumbing.
      .replace(/(?<=.{5})(?:ier|ien|iste|eur)$/, "")
      .replace(/(?<!e)aux$|ai?l$/, "a")
      .replace(/(?<=....)r$/, "")
      .replace(/(?<=....)e+$/, "")
  )
}

/** A long root stands for every word that begins so, a short one only for itself and its plural. */
export function isOpenRoot(root: string): boolean {
  return root.length > 3 && !/\d/.test(root)
}

/** Finds the words of these terms in a text in search form. */
export function termPattern(terms: Term[]): RegExp {
  const words = terms.flat().map((root) => (isOpenRoot(root) ? `${root}[\\p{L}\\p{N}]*` : `${root}s?`))
  return new RegExp(`(?<![\\p{L}\\p{N}])(?:${words.join("|")})(?![\\p{L}\\p{N}])`, "gu")
}

/** Those of the terms that a text holds. */
export function termsIn(text: string, terms: Term[]): Term[] {
  const words = searchForm(text)
  return terms.filter((term) => termPattern([term]).test(words))
}
