import { sep } from "node:path"

/** What tells each folder from the others: its name, after as many of its parents' as that takes. */
export function rootLabels(racines: string[]): string[] {
  const ending = (racine: string, length: number) =>
    racine.split(sep).filter(Boolean).slice(-length).join(sep) || racine
  return racines.map((racine) => {
    const depth = racine.split(sep).length
    for (let length = 1; length < depth; length += 1) {
      const label = ending(racine, length)
      if (racines.every((other) => other === racine || ending(other, length) !== label)) return label
    }
    return racine
  })
}
