/*
 * Measures the listing of a folder of 100,000 files and the delivery of a 50 MB document, on files
 * it creates in a temporary folder. The listing is set beside a bare read of the directory, then
 * judged by how long it holds up the event loop. For the delivery, this file is started again as a
 * child that serves the document over local HTTP, so the serving takes no time from this process.
 * The child sends its port, to which the delivery calls are then addressed.
 */
import { fork } from "node:child_process"
import { createHash, randomBytes } from "node:crypto"
import { mkdirSync, mkdtempSync, realpathSync, rmSync, writeFileSync } from "node:fs"
import { copyFile, open, opendir, readFile } from "node:fs/promises"
import { createServer } from "node:http"
import type { AddressInfo } from "node:net"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { lister } from "#shell/project-folders/contents/lister.ts"
import { createDeliveryCalls } from "#shell/project-folders/delivery/deliveryCalls.ts"
import { livrer } from "#shell/project-folders/delivery/livrer.ts"
import { createSelectionTokens } from "#shell/project-folders/delivery/selectionTokens.ts"

const ENTRIES = 100_000
const PAGE = 2000
const DOCUMENT_BYTES = 50_000_000
const ROUNDS = 15

export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  // The system's temporary directory can itself be a symbolic link, so the folder goes by its real
  // path from the start.
  const folder = realpathSync(mkdtempSync(join(tmpdir(), "orvel-bench-")))
  try {
    return [...(await measureListing(join(folder, "Plans"))), await measureDelivery(folder)]
  } finally {
    rmSync(folder, { recursive: true })
  }
}

async function measureListing(racine: string) {
  mkdirSync(racine)
  for (let index = 0; index < ENTRIES; index += 1) writeFileSync(join(racine, `Plan ${index}.pdf`), "")
  const list = (depuis: number) =>
    lister({ projectId: "p", racine, profondeur: 1, depuis }, async () => racine)

  const readBare = async () => {
    let count = 0
    // Leaving the loop early also closes the directory. The bare read thus stops at 2,000 entries,
    // as many as a page.
    for await (const _entry of await opendir(racine, { bufferSize: PAGE })) if (++count === PAGE) break
  }
  const firstPage = await medianOf(async () => (await time(() => list(0))) / (await time(readBare)))
  const longestWait = await medianOf(async () => {
    let isOver = false
    let longest = 0
    // Starts at once, without being awaited, and runs beside the listing. Each `setImmediate`
    // takes one turn of the event loop, so the longest is the time another call could have had to
    // wait.
    const others = (async () => {
      while (!isOver) longest = Math.max(longest, await time(() => new Promise((next) => setImmediate(next))))
    })()
    // Starts at 98,000, which leaves the last 2,000 files for the page.
    const whole = await time(() => list(ENTRIES - PAGE))
    // Has to come before `others` is awaited, since that loop ends only on this flag.
    isOver = true
    await others
    // A longest turn of 30 ms in a listing of 200 ms gives 0.15.
    return longest / whole
  })
  return [
    {
      name: "première page d’un dossier de 100 000 fichiers / sa lecture nue",
      ratio: firstPage,
      target: 1.5,
    },
    {
      name: "plus longue attente des autres appels / lecture de la dernière page",
      ratio: longestWait,
      target: 0.2,
    },
  ]
}

async function measureDelivery(folder: string) {
  const racine = join(folder, "Chantier")
  const source = join(folder, "source.pdf")
  const copy = join(racine, "copie.pdf")
  writeFileSync(source, randomBytes(DOCUMENT_BYTES))
  const server = fork(import.meta.filename, [source])
  // The child sends its port once it is listening, so no call can come too early.
  const port = await new Promise((resolve) => server.once("message", resolve))
  const calls = createDeliveryCalls({ address: () => `http://127.0.0.1:${port}`, shellSecret: "secret" }, "")
  const surroundings = {
    racinesEffectives: () => [racine],
    jetons: createSelectionTokens(Date.now),
    now: Date.now,
  }
  // Every file finds the same room, in memory and on the disk.
  const inEmptyFolder = (work: () => Promise<unknown>) => {
    // `force` covers the first round, when the folder doesn't exist yet. The removal and the
    // creation stay outside the time.
    rmSync(racine, { recursive: true, force: true })
    mkdirSync(racine)
    return time(work)
  }
  try {
    const ratio = await medianOf(async () => {
      const delivery = await inEmptyFolder(async () => {
        const result = await livrer({ projectId: "p", deliverableId: "d" }, calls, surroundings)
        // A delivery that gave up early would look fast, so any other state stops the run.
        if (result.etat !== "livre") throw new Error(JSON.stringify(result))
      })
      const reference = await inEmptyFolder(async () => {
        await copyFile(source, copy)
        // `r+` opens the copy without emptying it. `sync` waits for the disk, so the reference
        // counts a real write and not just one to the system's cache.
        const file = await open(copy, "r+")
        await file.sync()
        await file.close()
        await readFile(copy)
      })
      return delivery / reference
    })
    return { name: "livraison d’un document de 50 Mo / sa copie sur le disque, relue", ratio, target: 2 }
  } finally {
    // The child's server would go on listening, and the channel to it would keep this process
    // alive.
    server.kill()
  }
}

async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/** After one round to warm up. */
async function medianOf(round: () => Promise<number>): Promise<number> {
  const values: number[] = []
  for (let index = 0; index <= ROUNDS; index += 1) values.push(await round())
  // Sixteen rounds are run and the first dropped; index 7 is the middle of the 15 left.
  return values.slice(1).toSorted((left, right) => left - right)[Math.floor(ROUNDS / 2)]!
}

/** The backend's three answers, and nothing more. */
async function serveDocument(source: string): Promise<void> {
  // Read and hashed before the server listens, so the deliveries don't wait for this work.
  const content = await readFile(source)
  const sha256 = createHash("sha256").update(content).digest("hex")
  const server = createServer((request, response) => {
    if (request.url?.endsWith("/download")) return response.end(content)
    // The body has to be consumed for `end` to come, even though its content is ignored.
    if (request.method === "POST") return request.resume().on("end", () => response.end('{"ok":true}'))
    response.end(JSON.stringify({ etat: "publishable", nom: "Document.pdf", octets: content.length, sha256 }))
  })
  // Port 0 lets the system choose a free one. `process.send` exists because the parent uses
  // `fork`.
  server.listen(0, "127.0.0.1", () => process.send!((server.address() as AddressInfo).port))
}

// True in the child alone: when the bench imports this module, the program's path is that of
// another file.
if (process.argv[1] === import.meta.filename) await serveDocument(process.argv[2]!)
