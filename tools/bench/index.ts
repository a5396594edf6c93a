/**
 * `npm run bench [name…]`: how the application compares with the bare work under it, measured in one run. Each file
 * beside this one exports `measure`, and its rows are ratios: the machine's speed cancels out.
 */
import { readdirSync } from "node:fs"
import { basename } from "node:path"

interface Row {
  name: string
  ratio: number
  target: number
}

const names = process.argv.slice(2)
for (const file of readdirSync(import.meta.dirname).sort()) {
  const name = basename(file, ".ts")
  if (name === "index" || (names.length > 0 && !names.includes(name))) continue
  const { measure } = (await import(`./${file}`)) as { measure(): Promise<Row[]> }
  for (const row of await measure())
    console.log(
      `${row.ratio <= row.target ? "✓" : "✗"} ${row.ratio.toFixed(2)} (≤ ${row.target})  ${row.name}`,
    )
}
