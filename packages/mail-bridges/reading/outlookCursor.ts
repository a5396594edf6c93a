import { CurseurPerime, parseCursor } from "./mailElement.ts"
import { isUnder } from "./providerApi.ts"

/** Where the reading of each folder stopped, and the folder with which the next call begins. */
export interface OutlookCursor {
  readonly liens: Readonly<Record<string, string>>
  readonly depart?: string
}

/** The links are called with the mailbox's token: one that leads elsewhere makes the cursor worthless. */
export function lireCurseurOutlook(curseur: string, graphRoot: string): OutlookCursor {
  const { v, liens, depart } = parseCursor(curseur)
  const valid =
    v === 2 &&
    typeof liens === "object" &&
    liens !== null &&
    Object.values(liens).every((lien) => typeof lien === "string" && isUnder(graphRoot, lien))
  if (!valid) throw new CurseurPerime("outlook")
  return { liens: liens as OutlookCursor["liens"], ...(typeof depart === "string" && { depart }) }
}

export function ecrireCurseurOutlook({ liens, depart }: OutlookCursor): string {
  return JSON.stringify({ v: 2, liens, depart })
}
