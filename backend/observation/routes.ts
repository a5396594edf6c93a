/*
 * Receives batches of screen events and keeps them in a table of limited size. The events of the
 * request are written first, then the lines that collectBlackBox hands over. Both pass through
 * keep, which adds and trims in one go.
 */
import { z } from "zod"
import { post, type Route } from "#backend/http/route.ts"
import type { Records } from "#backend/storage/records.ts"
import { collectBlackBox } from "./blackBox.ts"
import { type Observation, observations } from "./observationTable.ts"

/** Enough to see what became slow since the last version. */
const KEPT = 5_000

const screen = z.string().max(200)

/** Whatever else an event carries is dropped. */
const event = z.discriminatedUnion("genre", [
  z.object({ genre: z.literal("ecran"), nom: screen, dureeMs: z.int().min(0) }),
  z.object({
    genre: z.literal("erreur_ecran"),
    nom: screen,
    type: z.string().regex(/^[A-Za-z]{1,50}$/),
    ou: z
      .string()
      .regex(/^[\w.-]{1,60}(:\d+)?$/)
      .optional(),
  }),
])

export const routes: Route[] = [
  post("/api/observation", {
    body: z.object({ evenements: z.array(event).max(20) }),
    async answerLater({ records, environment, body }) {
      keep(records, body.evenements)
      collectBlackBox(environment.ORVEL_BOITE_NOIRE!, (lines) => keep(records, lines))
    },
  }),
]

/** The oldest ones make room. */
function keep(records: Records, events: Observation[]): void {
  // One transaction covers the additions and the trimming, so a failure halfway undoes both.
  records.transaction(() => {
    for (const observed of events) records.create(observations, observed)
    // Counted after the additions: 4,990 kept and 20 new ones make 5,010, so 10 have to go.
    const surplus = records.count(observations) - KEPT
    // Below the limit the surplus is zero or negative, which is no meaningful limit for a list.
    if (surplus > 0)
      for (const { id } of records.list(observations, { limit: surplus })) records.remove(observations, id)
  })
}
