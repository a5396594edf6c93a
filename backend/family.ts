import type { Route } from "./http/route.ts"
import type { Migration } from "./storage/migrations.ts"

/**
 * One subject of the work: its records and the routes that serve them. This part is read at every start, so it imports
 * no library; the routes are loaded at the first call to one of the family's addresses.
 */
export interface Family {
  /** Names the family's migrations in the database: never changed once shipped. */
  name: string
  /** The addresses it answers, `*` standing for one segment. The longest one that fits a call wins. */
  paths: string[]
  /** Its tables and what was done to them since, in order. Shipped steps never change: add a new one at the end. */
  schema?: Migration[]
  routes: () => Promise<{ routes: Route[] }>
}
