import { MISSING } from "#common/texts/missing.ts"

/** What the screens show of a work package. */
export interface NamedLot {
  id: string
  num: string
  designation: string
  /** Name of the company that holds it. */
  entreprise?: string | null
}

/** The lot's number, and under it who holds the lot, or else what it is. */
export function LotLabel({ lot }: { lot?: Partial<NamedLot> | null }) {
  return (
    <>
      <span className="lot">{lot?.num || MISSING}</span>
      <span className="sub">{lot?.entreprise || lot?.designation}</span>
    </>
  )
}

/** The lots as `SelectField` takes them; with a label, an empty choice comes first. */
export function lotOptions({ lots }: { lots: NamedLot[] }, emptyLabel?: string): [string, string][] {
  const options = lots.map(({ id, num, designation, entreprise }): [string, string] => [
    id,
    `Lot ${num} — ${designation}${entreprise ? ` (${entreprise})` : ""}`,
  ])
  return emptyLabel === undefined ? options : [["", emptyLabel], ...options]
}
