import { isOutcomeUnknown } from "../reading/providerApi.ts"

/**
 * Sends a draft that no attempt names. When the answer is lost, `findSent` asks the mailbox; when that settles nothing, the
 * failure says that the mail may have left, so that nobody sends it again unawares.
 */
export async function sendAndFind<Sent>(
  send: () => Promise<Sent>,
  findSent: () => Promise<Sent | undefined>,
): Promise<Sent> {
  try {
    return await send()
  } catch (error) {
    const sent = isOutcomeUnknown(error) ? await findSent().catch(() => undefined) : undefined
    if (sent) return sent
    throw doubted(error, "Le mail est peut-être parti : vérifiez les éléments envoyés avant de recommencer.")
  }
}

export async function createInDoubt<Draft>(create: () => Promise<Draft>): Promise<Draft> {
  try {
    return await create()
  } catch (error) {
    throw doubted(error, "Le brouillon existe peut-être : vérifiez les brouillons avant de recommencer.")
  }
}

/** The failure, with the advice added when the provider may have acted all the same. */
function doubted(error: unknown, advice: string): unknown {
  return isOutcomeUnknown(error)
    ? new Error(`${(error as Error).message}. ${advice}`, { cause: error })
    : error
}

/** First sentence of a draft's summary. */
export function draftSummary(provider: string, { to, subject }: { to?: string; subject: string }): string {
  return `Brouillon cree dans ${provider}${to ? ` pour ${to}` : ""}. Sujet : "${subject}"`
}

export function namedPieces(title: string, names: readonly string[]): string {
  return names.length > 0 ? `. ${title} : ${names.join(", ")}` : ""
}
