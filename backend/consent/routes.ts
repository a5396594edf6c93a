/*
 * Records that the signed-in user accepted a version of the terms, and answers with the time of
 * the proof. Repeating the request is harmless.
 */
import { z } from "zod"
import { post, type Route } from "#backend/http/route.ts"
import { termsAcceptances } from "./termsAcceptanceTable.ts"

export const routes: Route[] = [
  // Sent again until the page sees it acknowledged: the first proof stands.
  post("/api/user/cgu-accept", {
    body: z.object({ version: z.string().min(1).max(100) }),
    answer({ records, user, body: { version } }) {
      const acceptance = { userId: user.id, termsVersion: version }
      const [first] = records.list(termsAcceptances, { where: acceptance })
      // Creates a record only when this user has none for this version. Nothing is awaited between
      // the lookup and the creation, so another request in this process can't slip in between.
      const { createdAt } = first ?? records.create(termsAcceptances, acceptance)
      return { version, accepteeLe: createdAt }
    },
  }),
]
