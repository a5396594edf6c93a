import { errorMessage } from "#shell/errorMessage.ts"

const TEXTS: Record<string, string> = {
  ENOSPC: "le disque est plein",
  EDQUOT: "l’espace accordé sur ce disque est épuisé",
  EROFS: "le disque est en lecture seule",
  EACCES: "le système refuse l’écriture à cet endroit",
  EPERM: "le système refuse l’écriture à cet endroit",
  ENOENT: "le dossier n’est plus là, ou son disque a été retiré",
  EIO: "le disque ne répond plus",
  ENODEV: "le disque ne répond plus",
  ENXIO: "le disque ne répond plus",
  ESTALE: "le disque ne répond plus",
  ENAMETOOLONG: "le nom est trop long pour ce disque",
  ECONNREFUSED: "le service local ne répond pas",
  ECONNRESET: "le service local a interrompu sa réponse",
  TimeoutError: "le service local n’a pas répondu à temps",
  SyntaxError: "le service local a donné une réponse illisible",
}

/** What happened, for the user: systems say it in English and in codes. */
export function failureText(error: unknown): string {
  const source = (error as Error | null)?.cause ?? error
  const { code, name } = (source ?? {}) as NodeJS.ErrnoException
  return TEXTS[code ?? ""] ?? TEXTS[name ?? ""] ?? errorMessage(source)
}

/** A failure told in full. */
export class ToldFailure extends Error {}

/** For a promise's `catch`: says what could not be done, then why. What is already told keeps its first account. */
export function failAs(undone: string): (error: unknown) => never {
  return (error) => {
    throw error instanceof ToldFailure ? error : new ToldFailure(`${undone} : ${failureText(error)}`)
  }
}
