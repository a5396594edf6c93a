/*
 * Writes a ready-made conversation straight into the database of a demonstration backend, without
 * going through its service, and makes up exchanges of a chosen length to fill it. `longExchange`
 * builds the messages and `addConversation` stores them in the order given.
 */
import { join } from "node:path"
import { conversations, messages, type Message } from "#backend/conversation/conversationTables.ts"
import { families } from "#backend/families.ts"
import { LOCAL_OWNER } from "#backend/identity/user.ts"
import { projects } from "#backend/projects/projectTable.ts"
import { Database } from "#backend/storage/database.ts"
import { Records } from "#backend/storage/records.ts"
import type { DemoBackend } from "./demoBackend.ts"

const HOUR_MS = 3_600_000

/** Stores a conversation of the demonstration site, whatever its length, as if it had taken place an hour ago. */
export function addConversation({ folder }: DemoBackend, id: string, exchanged: readonly Message[]): void {
  // Opens the database file in the backend's own folder, so it must be called before `stop`
  // removes that folder. The `finally` closes this connection even when a write fails.
  const database = new Database(join(folder, "orvel.db"), families)
  try {
    // The third argument is the clock of the records, set one hour back.
    const records = new Records(database, LOCAL_OWNER.tenant, () => new Date(Date.now() - HOUR_MS))
    // Takes the first project listed. A backend started without the demonstration has none, and
    // this line would throw.
    const project = records.list(projects)[0]!.id
    // The conversation and its messages are stored together or not at all.
    database.transaction(() => {
      const parent = records.create(conversations, { title: "Suivi du gros œuvre" }, { id, project })
      for (const message of exchanged) records.create(messages, message, { parent })
    })
  } finally {
    database.close()
  }
}

const PARAGRAPH =
  "La fissure ne menace pas l’ouvrage, mais l’étanchéité ne peut pas être posée avant la reprise. Bâti Sud propose une injection de résine le mardi 18, une fois la dalle haute du R+1 décoffrée."

/**
 * One line, a list, a table and nine sections, used in turn.
 */
const ANSWERS = [
  "Le gros œuvre tient son planning, à **trois jours près**.",
  `1. Faire valider la reprise du voile par le bureau de contrôle
2. Demander à Bâti Sud un devis *détaillé*, avec le temps passé

${PARAGRAPH}`,
  `| Poste | Marché | Avancement |
| --- | ---: | ---: |
| Fondations | 118 400,00 € | 100 % |
| Voiles et planchers | 241 951,00 € | 72 % |

${PARAGRAPH}`,
  Array.from({ length: 9 }, (_, index) => `### Lot ${index + 1}\n\n${PARAGRAPH}`).join("\n\n"),
]

/** Questions and answers of very different heights; each answer ends with its number. */
export function longExchange(count: number): Message[] {
  // Even positions ask and odd ones answer, so an odd `count` ends on a question. Position 0 asks
  // about lot 1 and position 1 takes the first answer, as `Réponse 1`; position 9 gives 4 % 4 = 0,
  // the first answer again, as `Réponse 5`.
  return Array.from({ length: count }, (_, index) =>
    index % 2 === 0
      ? { role: "user", contentText: `Et le lot ${index / 2 + 1} ?`, contentJson: null, mode: null }
      : {
          role: "assistant",
          contentText: `${ANSWERS[((index - 1) / 2) % ANSWERS.length]}\n\nRéponse ${(index + 1) / 2}.`,
          contentJson: null,
          mode: "normal",
        },
  )
}
