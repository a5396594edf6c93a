import { existsSync, readFileSync, renameSync, rmSync } from "node:fs"
import { join } from "node:path"
import { z } from "zod"
import type { Observation } from "./observationTable.ts"

const line = z.object({
  quoi: z.enum(["fenetre", "processus-enfant", "serveur", "coquille"]),
  raison: z
    .string()
    .regex(/^[\w.:-]{1,60}$/)
    .catch("inconnue"),
  code: z.int().optional().catch(undefined),
  quand: z.string().refine((text) => !Number.isNaN(Date.parse(text))),
})

/**
 * Hands over what the desktop process noted of the deaths that nobody was left to report, and deletes it once kept. The
 * file is set aside first: a line noted meanwhile starts a new one.
 */
export function collectBlackBox(folder: string, keep: (lines: Observation[]) => void): void {
  const noted = join(folder, "boite-noire.jsonl")
  const collected = join(folder, "boite-noire.relevee.jsonl")
  if (!existsSync(collected)) {
    if (!existsSync(noted)) return
    renameSync(noted, collected)
  }
  keep(readFileSync(collected, "utf8").split("\n").flatMap(readLine))
  rmSync(collected)
}

function readLine(text: string): Observation[] {
  try {
    return [{ genre: "arret", ...line.parse(JSON.parse(text)) }]
  } catch {
    return []
  }
}
