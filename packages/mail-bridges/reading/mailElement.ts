/** Where a message lies. `RANGE`: filed by the user under a label or in a folder. */
export type MailLocation = "RECEPTION" | "ENVOYES" | "ARCHIVE" | "CORBEILLE" | "RANGE"

/** What a reading of the mailbox says of one message. An absent field: the reading does not settle it. */
export interface MailElement {
  readonly messageId: string
  /** Empty when the provider gave none. */
  readonly threadId: string
  readonly lu?: boolean
  /** True only when the message is out of the inbox and filed nowhere else. */
  readonly archive?: boolean
  /** In the trash or among unwanted mails. */
  readonly corbeille?: boolean
  readonly emplacement?: MailLocation
  /** The message no longer exists in the mailbox. */
  readonly supprime?: true
}

export interface MailboxReleve {
  readonly elements: readonly MailElement[]
  /** Opaque to the caller, who sends it with the next call. */
  readonly curseur: string
  /**
   * Gmail: every page of a reading of the last 30 days. Outlook: the first answer only, which need not hold the whole
   * mailbox; a message absent from it is not a deleted message.
   */
  readonly complete: boolean
  /** More is waiting: call again at once. */
  readonly suite?: true
  readonly dossiersNonSuivis?: number
  readonly dossiersNonSuivisNoms?: readonly string[]
}

export const JOURS_RELEVE_COMPLETE = 30
/** A call reads no further page once it holds this many entries. */
export const ELEMENTS_MAX = 500
export const RELEVE_PAGE = 100

/** The cursor serves no more: the mailbox must be read anew, without one. */
export class CurseurPerime extends Error {
  override readonly name = "CurseurPerime"
  readonly fournisseur: "gmail" | "outlook"

  constructor(fournisseur: "gmail" | "outlook") {
    super(`Curseur de relève ${fournisseur} périmé : relève complète nécessaire`)
    this.fournisseur = fournisseur
  }
}

/** One element per message, in the order of first appearance; what is said last wins. */
export function mergeMailElements(elements: readonly MailElement[]): MailElement[] {
  const merged = new Map<string, MailElement>()
  for (const element of elements) {
    const earlier = merged.get(element.messageId)
    merged.set(element.messageId, earlier ? overlay(earlier, element) : element)
  }
  return [...merged.values()]
}

function overlay({ supprime: _, ...earlier }: MailElement, later: MailElement): MailElement {
  // A message spoken of after its deletion is there again: only a last word of deletion stands.
  return { ...earlier, ...later, threadId: later.threadId || earlier.threadId }
}

/** The object that a cursor's JSON text holds; empty when it holds none. */
export function parseCursor(text: string): Readonly<Record<string, unknown>> {
  try {
    return Object(JSON.parse(text))
  } catch {
    return {}
  }
}
