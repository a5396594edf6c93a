/*
 * Declares the paths, tables and routes of conversations; the routes are imported only when
 * `routes` is called.
 */
import type { Family } from "#backend/family.ts"
import { conversations, messages } from "./conversationTables.ts"

export const conversationFamily: Family = {
  name: "conversation",
  paths: ["/api/moex/conversations", "/api/moex/messages"],
  schema: [conversations, messages],
  routes: () => import("./routes.ts"),
}
