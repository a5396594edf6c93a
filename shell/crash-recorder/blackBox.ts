import { appendFileSync, readFileSync } from "node:fs"
import { join } from "node:path"

/**
 * What died while nobody was left to report it. The backend collects the file at its next pass. A line never holds a
 * message, a path or any content.
 */
export interface BlackBoxLine {
  quoi: (typeof KINDS)[number]
  raison: string
  code?: number
  quand: string
}

export type CrashEvent = { quoi: BlackBoxLine["quoi"] } & { [Key in "raison" | "code" | "quand"]?: unknown }

export const FICHIER = "boite-noire.jsonl"
export const MAX_LIGNES = 20

const KINDS = ["fenetre", "processus-enfant", "serveur", "coquille"] as const
const TECHNICAL_IDENTIFIER = /^[A-Za-z0-9_.:-]{1,60}$/

/** Answers whether the line was written. Never throws: it is called when something is already breaking. */
export function noter(dossier: string, evenement: CrashEvent): boolean {
  try {
    const line = toLine(evenement)
    if (!line || !dossier || lire(dossier).length >= MAX_LIGNES) return false
    appendFileSync(join(dossier, FICHIER), `${JSON.stringify(line)}\n`, { mode: 0o600 })
    return true
  } catch {
    return false
  }
}

export function lire(dossier: string): BlackBoxLine[] {
  try {
    return readFileSync(join(dossier, FICHIER), "utf8")
      .split("\n")
      .map(parseLine)
      .filter((line) => line !== null)
  } catch {
    return []
  }
}

function parseLine(text: string): BlackBoxLine | null {
  try {
    return toLine(JSON.parse(text))
  } catch {
    return null
  }
}

function toLine(event: CrashEvent | null): BlackBoxLine | null {
  if (!event || !KINDS.includes(event.quoi)) return null
  const { quoi, raison, code, quand } = event
  return {
    quoi,
    raison: typeof raison === "string" && TECHNICAL_IDENTIFIER.test(raison) ? raison : "inconnue",
    ...(Number.isInteger(code) ? { code: code as number } : {}),
    quand: typeof quand === "string" && !Number.isNaN(Date.parse(quand)) ? quand : new Date().toISOString(),
  }
}
