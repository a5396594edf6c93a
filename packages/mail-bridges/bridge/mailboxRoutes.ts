/*
 * Defines the requests that a Gmail and an Outlook mailbox have in common, and turns the loose
 * fields of a JSON body into typed calls. Each route checks its fields first, then calls one
 * operation of the mailbox that it is given, so a refused request never reaches the provider. A
 * route may also translate its own failures into a BridgeRefusal; askMailbox asks it to do so and
 * otherwise throws the error as it came. The two keys passed to commonRoutes cover the names on
 * which the providers differ.
 */
import type { SimpleDraftRequest } from "../provider.ts"
import { CurseurPerime } from "../reading/mailElement.ts"
import { type BridgeSendRequest, EnvoiRefuse, lireEnvoi, reponseErreurEnvoi } from "../sending/sendRequest.ts"
import { BridgeRefusal } from "./bridgeAnswer.ts"
import {
  type BodyFields,
  normaliserPiecesJointes,
  optionalCount,
  optionalFlag,
  optionalText,
  requiredTexts,
} from "./requestBody.ts"

/** What a request can ask of a mailbox, whatever its provider. */
export interface MailboxOperations {
  searchEmails(query: string, maxResults: number): Promise<object[]>
  readThread(id: string): Promise<object>
  createDraft(request: SimpleDraftRequest): Promise<object>
  sendDraft(draftId: string): Promise<object>
  /**
   * Without a max the choice is left to the mailbox, unlike a search, for which the route itself
   * fills in 10.
   */
  listerReleve(query: string, max?: number): Promise<object[]>
  lireMessage(messageId: string): Promise<object>
  getAttachment(messageId: string, attachmentId: string): Promise<object>
  boite(curseur?: string): Promise<object>
  /**
   * A flag left undefined asks for no change, which is not the same as false.
   */
  modifierFil(threadId: string, geste: { lu?: boolean; archive?: boolean }): Promise<unknown>
  brouillonCourrier(request: BridgeSendRequest): Promise<object>
  envoyerCourrier(brouillon: string): Promise<object>
  /** By the attempt's id on Gmail, by the draft's on Outlook. */
  verifierCourrier(id: string): Promise<object>
}

/**
 * What askMailbox needs to serve one name. The mailbox is handed in at each run, so a route keeps
 * no state between requests and one table can serve them all.
 */
export interface BridgeRoute<Mailbox> {
  readonly run: (mailbox: Mailbox, body: BodyFields) => Promise<object>
  /**
   * The request body is then not read, and run receives an empty object.
   */
  readonly withoutBody?: true
  /** The answer that this route has for a failure of its own, or null. */
  readonly refusal?: (error: unknown) => BridgeRefusal | null
}

/** The routes that both bridges have, by their names under `/gmail/` or `/outlook/`. */
export function commonRoutes(
  threadKey: "threadId" | "conversationId",
  sendCheckKey: "tentative" | "brouillon",
): ReadonlyMap<string, BridgeRoute<MailboxOperations>> {
  const routes: Record<string, BridgeRoute<MailboxOperations>> = {
    search: {
      async run(mailbox, body) {
        const { query } = requiredTexts(body, "query")
        // A missing, zero or unreadable count becomes undefined and then 10.
        const results = await mailbox.searchEmails(query, optionalCount(body["maxResults"]) ?? 10)
        return { results, count: results.length }
      },
    },
    thread: { run: async (mailbox, body) => mailbox.readThread(requiredTexts(body, threadKey)[threadKey]) },
    draft: {
      // Only the subject and the body are required. The thread is passed on under the provider's
      // own key, so an Outlook draft carries conversationId where a Gmail draft carries threadId.
      run: async (mailbox, body) =>
        mailbox.createDraft({
          to: optionalText(body["to"]),
          cc: optionalText(body["cc"]),
          ...requiredTexts(body, "subject", "body"),
          [threadKey]: optionalText(body[threadKey]),
          attachments: normaliserPiecesJointes(body["attachments"]),
        }),
    },
    "send-draft": { run: async (mailbox, body) => mailbox.sendDraft(requiredTexts(body, "draftId").draftId) },
    releve: {
      async run(mailbox, body) {
        const { query } = requiredTexts(body, "query")
        return { messages: await mailbox.listerReleve(query, optionalCount(body["max"])) }
      },
    },
    message: {
      run: async (mailbox, body) => mailbox.lireMessage(requiredTexts(body, "messageId").messageId),
    },
    attachment: {
      async run(mailbox, body) {
        const { messageId, attachmentId } = requiredTexts(body, "messageId", "attachmentId")
        return mailbox.getAttachment(messageId, attachmentId)
      },
    },
    boite: {
      run: (mailbox, body) => mailbox.boite(optionalText(body["curseur"])),
      // Gives an outdated cursor its own status and code, so that the caller can start a full
      // reading again instead of treating it as an ordinary failure.
      refusal: (error) =>
        error instanceof CurseurPerime
          ? new BridgeRefusal(410, { error: error.message, code: "CURSEUR_PERIME" })
          : null,
    },
    modifier: {
      async run(mailbox, body) {
        const { threadId } = requiredTexts(body, "threadId")
        await mailbox.modifierFil(threadId, {
          lu: optionalFlag(body["lu"]),
          archive: optionalFlag(body["archive"]),
        })
        // What the mailbox returns for the change is dropped, so both providers give the same
        // answer.
        return { ok: true }
      },
    },
    "courrier-brouillon": {
      // lireEnvoi runs inside run, so the error it throws for a bad body also reaches sendRefusal.
      run: async (mailbox, body) => mailbox.brouillonCourrier(lireEnvoi(body)),
      refusal: sendRefusal,
    },
    "courrier-envoyer": {
      run: async (mailbox, body) => mailbox.envoyerCourrier(requiredId(body, "brouillon")),
      refusal: sendRefusal,
    },
    "courrier-verifier": {
      // With the key "tentative" an empty body is refused with "tentative requis", with
      // "brouillon" it is "brouillon requis".
      run: async (mailbox, body) => mailbox.verifierCourrier(requiredId(body, sendCheckKey)),
      refusal: sendRefusal,
    },
  }
  // A Map finds only the names listed above; a plain object would also answer to inherited ones
  // such as "constructor".
  return new Map(Object.entries(routes))
}

/**
 * Tests a field as requiredTexts does, but throws EnvoiRefuse, so that the answer carries the code
 * ENVOI_REFUSE beside its text.
 */
function requiredId(body: BodyFields, name: string): string {
  const id = optionalText(body[name])
  if (!id) throw new EnvoiRefuse(`${name} requis`)
  return id
}

/**
 * Never returns null: whatever goes wrong on a courrier route, a refused field or a failing
 * provider, leaves in the one form that reponseErreurEnvoi gives it.
 */
function sendRefusal(error: unknown): BridgeRefusal {
  const { statut, corps } = reponseErreurEnvoi(error)
  return new BridgeRefusal(statut, corps)
}
