/*
 * Writes the markdown answer given when no language model is connected. For a question with a
 * subject, it picks a few of the passages found, puts a title over an excerpt of each, then adds
 * what the search could not cover. For a question without one, it lists the documents instead.
 * Names and places are escaped, so that their characters aren't taken for markdown, and both
 * answers close with the notice that no model is at work.
 */
import { counted, plural } from "#common/texts/plurals.ts"
import type { Passage } from "../documents/documentIndex.ts"
import type { ListedDocument, SearchAnswer } from "../documents/documentReader.ts"
import { searchTerms } from "../documents/searchTerms.ts"
import { excerptOf } from "./excerpt.ts"
import { escapeMarkdown } from "./escapeMarkdown.ts"

const SHOWN = 5
/**
 * Applies only when the passages come from several documents.
 */
const SHOWN_BY_DOCUMENT = 2
const NAMED = 15

const NO_MODEL =
  "*Aucun modèle de langage n’est connecté : Orvel cite les documents tels quels, sans les interpréter.*"
const NO_DOCUMENT =
  "Il n’y a encore aucun document à lire ici. Ajoutez un dossier de travail au projet, ou joignez un fichier à votre message."

export function presentPassages(question: string, found: SearchAnswer): string {
  const terms = searchTerms(question)
  const passages = spread(found.passages).map(
    (passage) => `${titleOf(passage)}\n\n${excerptOf(passage.text, terms)}`,
  )
  // The explanation stands in for the passages, and the gaps still follow it, since an unread
  // document may be why nothing was found.
  const body = passages.length > 0 ? passages : [explainNothing(found)]
  return [...body, ...gapsOf(found), NO_MODEL].join("\n\n")
}

/** For a question without a subject, « quels documents as-tu ? » or « bonjour ». */
export function describeDocuments(documents: ListedDocument[]): string {
  if (documents.length === 0) return [NO_DOCUMENT, NO_MODEL].join("\n\n")
  const names = documents.slice(0, NAMED).map(({ name }) => `- ${escapeMarkdown(name)}`)
  // Counted from the names kept, before the closing line joins them: 18 documents give 15 names
  // and 3 others.
  const others = documents.length - names.length
  if (others > 0) names.push(`- et ${counted(others, "autre")}`)
  return [
    `Posez une question sur ${counted(documents.length, "document")} :`,
    names.join("\n"),
    NO_MODEL,
  ].join("\n\n")
}

/** A long document does not hide the others. */
function spread(passages: Passage[]): Passage[] {
  const documents = new Set(passages.map(({ document }) => document))
  // With a single document there is nothing to hide, so the limit for each document doesn't apply.
  if (documents.size === 1) return passages.slice(0, SHOWN)
  const shown: Passage[] = []
  for (const passage of passages) {
    const same = shown.filter(({ document }) => document === passage.document).length
    // Keeps the order received: passages from A, A, A, B and C give A, A, B and C. Two documents
    // therefore show four passages at most, even if more were found.
    if (same < SHOWN_BY_DOCUMENT && shown.length < SHOWN) shown.push(passage)
  }
  return shown
}

function titleOf({ document, place }: Passage): string {
  const folders = document.split("/")
  // Takes the file name off the list, so it must come before the folders are read.
  const name = `**${escapeMarkdown(folders.pop()!)}**`
  // The first folder is left out: « Projet/Lots/CCTP.docx » at « page 3 » gives the name in bold,
  // then « page 3 », then « Lots ». An absent place or folder leaves no stray dash.
  const where = [place, folders.slice(1).join(" / ")].filter(Boolean).map(escapeMarkdown)
  return [name, ...where].join(" — ")
}

function explainNothing({ searched, unread }: SearchAnswer): string {
  // Documents still waiting to be read count as present; only when both numbers are zero is the
  // user asked to add some.
  if (searched + unread === 0) return NO_DOCUMENT
  return `Rien trouvé sur ce sujet dans ${counted(searched, "document")}. Essayez d’autres mots, ceux que les documents emploient.`
}

/** What the answer may have missed. */
function gapsOf({ unread, withoutText }: SearchAnswer): string[] {
  const gaps: string[] = []
  if (unread > 0)
    gaps.push(
      `Lecture en cours : ${counted(unread, "document")} ${plural(unread, "reste", "restent")} à lire. Reposez la question dans un moment pour une réponse complète.`,
    )
  if (withoutText.length > 0) {
    // Names three files at most, without their folders, and counts the rest.
    const names = withoutText.slice(0, 3).map((name) => escapeMarkdown(name.split("/").at(-1)!))
    const others = withoutText.length - names.length
    if (others > 0) names.push(counted(others, "autre"))
    gaps.push(`Sans texte lisible (numérisation, fichier protégé ou abîmé) : ${names.join(", ")}.`)
  }
  return gaps
}
