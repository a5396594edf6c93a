/**
 * `npm run bench [name…]`: how the application compares with the bare work under it, measured in one run. Each file
 * beside this one exports `measure`, and its rows are ratios: the machine's speed cancels out. It runs in a process of
 * its own, since what another left in memory would slow it down.
 */
import { spawnSync } from "node:child_process"
import { readdirSync } from "node:fs"
import { basename } from "node:path"

interface Row {
  name: string
  ratio: number
  target: number
}

const names = process.argv.slice(2)
const own = basename(import.meta.filename)
const wanted =
  names.length > 0
    ? names
    : readdirSync(import.meta.dirname)
        .filter((file) => file !== own)
        .map((file) => basename(file, ".ts"))
        .sort()

if (wanted.length === 1) await print(wanted[0]!)
else
  for (const name of wanted) spawnSync(process.execPath, [import.meta.filename, name], { stdio: "inherit" })

async function print(name: string): Promise<void> {
  const { measure } = (await import(`./${name}.ts`)) as { measure(): Promise<Row[]> }
  for (const row of await measure())
    console.log(
      `${row.ratio <= row.target ? "✓" : "✗"} ${row.ratio.toFixed(2)} (≤ ${row.target})  ${row.name}`,
    )
}
