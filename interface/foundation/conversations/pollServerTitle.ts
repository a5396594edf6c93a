import { isPlaceholderTitle } from "./conversationNames.ts"

const ATTEMPTS_MS = [2_000, 8_000]

/**
 * Looks, a little after a run, for the title the backend gave the conversation, and renames it. Answers that title, or
 * null when there was none to take. A name the user chose meanwhile is left alone.
 */
export async function pollServerTitle({
  lireNomLocal,
  lireTitreServeur,
  renommer,
  tentatives = ATTEMPTS_MS,
  attendre = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds)),
}: {
  lireNomLocal: () => string | null | undefined
  lireTitreServeur: () => Promise<string | null | undefined>
  renommer: (title: string) => void
  tentatives?: readonly number[]
  attendre?: (milliseconds: number) => Promise<unknown>
}): Promise<string | null> {
  for (const pause of tentatives) {
    await attendre(pause)
    if (!isPlaceholderTitle(lireNomLocal())) return null
    const title = await lireTitreServeur().catch(() => null)
    if (isPlaceholderTitle(title) || !isPlaceholderTitle(lireNomLocal())) continue
    renommer(title!.trim())
    return title!.trim()
  }
  return null
}
