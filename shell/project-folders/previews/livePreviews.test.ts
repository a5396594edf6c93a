/*
 * Runs live previews against real files and real processes, with a script installed as the tool,
 * and watches them from outside: by fetching their addresses, counting processes and collecting
 * notices. Each test opens its own previews over a temporary folder, so that leases and panels
 * start afresh. What happens on its own, such as a process that dies or a file that is replaced,
 * is awaited by polling, because nothing returns a promise for it. The last test needs a second
 * Node process, which it kills.
 */
import { spawn } from "node:child_process"
import { once } from "node:events"
import { renameSync, rmSync, writeFileSync } from "node:fs"
import { dirname, join } from "node:path"
import { setTimeout as pause } from "node:timers/promises"
import { expect, it, onTestFinished, vi } from "vitest"
import type { PreviewFailureNotice, PreviewRenewalNotice } from "#common/desktop/orvelDesktop.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { DELAIS } from "./delais.ts"
import { createLivePreviews } from "./livePreviews.ts"
import { type InstalledTool, installOfficeTool, WORKING_TOOL } from "./testing/officeTool.ts"

/**
 * Half of the 40 ms between two looks at the file, so that states which pass quickly are still
 * seen.
 */
const eventually = { interval: 20 }

/**
 * The guard lets every path through, and files are looked at each 40 ms instead of 500: a lost one
 * is given up at the sixth reading, some 200 ms after the first that missed it. A test's own
 * delays come last and win.
 */
function openPreviews(tool: Pick<InstalledTool, "path"> = installOfficeTool(), delais = {}) {
  const folder = temporaryFolder()
  const pannes: PreviewFailureNotice[] = []
  const renewals: PreviewRenewalNotice[] = []
  const previews = createLivePreviews({
    exigerCheminAutorise: async (_projectId, path) => String(path),
    resolveOfficecli: () => tool.path,
    delais: { ...DELAIS, VEILLE_MS: 40, ...delais },
  })
  previews.surPanne((notice) => pannes.push(notice))
  previews.surRenouvellement((notice) => renewals.push(notice))
  // Forced, so that a script which ignores the request to end doesn't outlive its test.
  onTestFinished(() => previews.arreterTout(true))

  const write = (name: string, text = name) => {
    writeFileSync(join(folder, name), text)
    return join(folder, name)
  }
  return {
    ...previews,
    pannes,
    renewals,
    write,
    /** As an editor saves: written aside, then put in its place. */
    replace: (path: string, text: string) => renameSync(write("copie", text), path),
    open: (filePath: string, panneau?: string, projectId = "chantier") =>
      previews.demarrer({ projectId, filePath, panneau }),
  }
}

const read = async (url: string | null) => (await fetch(url!)).text()

it("shares one process between those who show a file, and ends it with the last", async () => {
  const tool = installOfficeTool()
  const { open, liberer, write, pannes, sessionsVivantes } = openPreviews(tool)
  const file = write("métré.xlsx")
  const [first, second] = await Promise.all([open(file), open(file, "droite")])
  // Both joined one session, hence the same address; leases are numbered across all demands, hence
  // bail-2.
  expect(second).toEqual({ url: first.url, bail: "bail-2", obsolete: false })
  expect(await read(first.url)).toBe("métré.xlsx")

  liberer(first.bail)
  // Released twice on purpose: the second time no session holds bail-1, so the lease of the other
  // panel must stay.
  liberer(first.bail)
  expect(sessionsVivantes()).toEqual([{ projectId: "chantier", fichier: file, url: first.url, baux: 1 }])
  liberer(second.bail)
  expect(sessionsVivantes()).toEqual([])

  // Asked again while its process is still leaving.
  const again = await open(file)
  expect(await read(again.url)).toBe("métré.xlsx")
  // Two starts for three demands: one shared, one for the new session. That one waits until the
  // old process has left, because the tool refuses a file which another of its processes watches.
  expect(tool.started()).toHaveLength(2)
  expect(tool.running()).toHaveLength(1)
  expect(pannes).toEqual([])
})

it("shows in a panel what it asked last, however late the rest comes", async () => {
  const { open, write, sessionsVivantes } = openPreviews()
  const [a, b, c] = [write("a.docx"), write("b.docx"), write("c.docx")] as const
  const shown = () => sessionsVivantes().map(({ fichier }) => fichier)
  // Both wait for their address with the panel's rank already moved on to the second. When the
  // first is ready it finds itself overtaken and gives its lease back, which ends the preview of
  // a.
  const [first, second] = await Promise.all([open(a, "droite"), open(b, "droite")])
  expect(first).toEqual({ url: null, bail: null, obsolete: true })
  expect(second.obsolete).toBe(false)
  expect(shown()).toEqual([b])

  // The refused demand fails before it takes a rank, so the slower one for a is still the panel's
  // latest and replaces b.
  const slow = open(a, "droite")
  await expect(open("/absent", "droite")).rejects.toThrow("Accès refusé : ce n’est pas un fichier")
  expect((await slow).obsolete).toBe(false)
  expect(shown()).toEqual([a])
  // Without a panel name nothing is replaced: c comes beside a.
  await open(c)
  expect(shown()).toEqual([a, c])
})

// Message, script and time to start. The first script prints nothing, so the limit of 3,000 ms
// speaks, as « 3 s ». The second ends by itself, and the last line of its output becomes the
// detail. The third dies from a signal, which gives no exit code, and has said nothing.
it.each([
  ["L’aperçu n’a pas démarré en 3 s", "exec sleep 60", 3_000],
  [
    "L’aperçu s’est arrêté (code 1) : Error: Address already in use",
    "echo 'Error: Address already in use' >&2; exit 1",
    DELAIS.DEMARRAGE_MS,
  ],
  ["L’aperçu s’est arrêté (code null) : aucun détail", "kill -9 $$", DELAIS.DEMARRAGE_MS],
])("fails with « %s »", async (message, script, DEMARRAGE_MS) => {
  const tool = installOfficeTool(script)
  const { open, write, pannes, sessionsVivantes } = openPreviews(tool, { DEMARRAGE_MS })
  const file = write("a.xlsx")
  const outcomes = await Promise.allSettled([open(file), open(file)])
  expect(outcomes.map((outcome) => outcome.status === "rejected" && outcome.reason.message)).toEqual([
    message,
    message,
  ])
  expect(sessionsVivantes()).toEqual([])
  // A session that never had an address ends without a notice: both callers already hear the
  // reason from their own rejected demand.
  expect(pannes).toEqual([])
  expect(tool.started()).toHaveLength(1)
})

it("tells a missing tool from one that can't run", async () => {
  // Here the path itself is absent, which is noticed before a session is made. The other path
  // holds a plain text file: it exists, but the system refuses to run it, and that comes back as
  // the error of the spawn.
  const missing = openPreviews({ path: "/absent/officecli" })
  await expect(missing.open(missing.write("a.xlsx"))).rejects.toThrow(
    "OfficeCLI est introuvable sur ce poste : l’aperçu vivant est indisponible",
  )
  const unusable = openPreviews({ path: missing.write("officecli") })
  await expect(unusable.open(unusable.write("a.xlsx"))).rejects.toThrow(
    /^OfficeCLI introuvable ou illisible : spawn .* EACCES$/,
  )
})

it("forces a process to end that doesn't when asked", async () => {
  // Prints the line that counts as ready, then ignores the request to end. Only the forced end,
  // here after 200 ms, can stop it.
  const tool = installOfficeTool(`trap "" TERM; echo "Watch: http://localhost"; while :; do sleep 0.05; done`)
  const { open, liberer, write } = openPreviews(tool, { ARRET_MS: 200 })
  const { bail } = await open(write("a.xlsx"))
  liberer(bail)
  await vi.waitUntil(() => tool.running().length === 0, eventually)
})

it("tells of a process that dies, and starts another when asked again", async () => {
  const tool = installOfficeTool()
  const { open, write, pannes, estUrlApercuActive } = openPreviews(tool)
  const file = write("a.xlsx")
  const { url, bail } = await open(file)
  // Killed from outside, not through its lease: the session sees its process exit while it still
  // watches the file, and reports it with code null.
  process.kill(tool.running()[0]!, "SIGKILL")
  await vi.waitUntil(() => pannes.length > 0, eventually)
  expect(pannes).toEqual([
    { projectId: "chantier", fichier: file, url, baux: [bail], raison: "l’aperçu s’est arrêté (code null)" },
  ])
  // The dead session is already forgotten, so the next demand starts a new one instead of joining
  // it.
  expect(estUrlApercuActive(url!)).toBe(false)
  expect(await read((await open(file)).url)).toBe("a.xlsx")
})

it("follows a file that its editor replaces, and leaves alone one that is written into", async () => {
  const tool = installOfficeTool()
  const { open, write, replace, pannes, renewals, estUrlApercuActive } = openPreviews(tool)
  const file = write("a.xlsx", "un")
  const { url, bail } = await open(file)
  // Written in place, the file keeps its identity: the same process goes on and serves the new
  // text at the same address.
  write("a.xlsx", "deux")
  expect(await read(url)).toBe("deux")

  replace(file, "trois")
  // The address stops being active as soon as the change is seen. A demand made from then on joins
  // the same session and waits for the next address, which is why the renewal names both leases.
  await vi.waitUntil(() => !estUrlApercuActive(url!), eventually)
  const joined = await open(file)
  expect(await read(joined.url)).toBe("trois")
  expect(renewals).toEqual([
    { projectId: "chantier", fichier: file, url: joined.url, baux: [bail, joined.bail] },
  ])

  // The second comes while a process starts for the first.
  replace(file, "quatre")
  // Third start: « un », « trois », now « quatre ». The identity was read before this start, so «
  // cinq » differs from it and is followed next, even if this process already opened it.
  await vi.waitUntil(() => tool.started().length === 3, eventually)
  replace(file, "cinq")
  // The latest address may still be that of the process for « quatre », or already be closed; a
  // failed fetch counts as empty text and the poll goes on.
  await expect.poll(() => read(renewals.at(-1)!.url).catch(() => ""), eventually).toBe("cinq")
  expect(pannes).toEqual([])
  expect(tool.running()).toHaveLength(1)
})

it("waits for a file that is away for a moment, not for one that is gone", async () => {
  const tool = installOfficeTool()
  const { open, write, pannes, renewals } = openPreviews(tool, { VEILLE_MS: 100 })
  const file = write("a.xlsx")
  const { url, bail } = await open(file)
  // Away for 200 ms at one reading each 100 ms: two or three misses, fewer than the six in a row
  // that are tolerated no longer. The same file comes back with the same identity, so there is no
  // renewal either.
  renameSync(file, `${file}.bak`)
  await pause(200)
  renameSync(`${file}.bak`, file)
  // Long enough for six readings, had the count not gone back to zero.
  await pause(500)
  expect(pannes).toEqual([])

  rmSync(file)
  await vi.waitUntil(() => pannes.length > 0, eventually)
  expect(pannes).toMatchObject([{ url, baux: [bail], raison: "le fichier surveillé a disparu" }])
  expect(renewals).toEqual([])
})

it("says why it can’t follow a replaced file", async () => {
  // Goes on to the working tool while the file « started » beside it holds one line; otherwise it
  // fails with code 2. The first process thus works and its successor doesn't.
  const failing = `[ $(wc -l < "$(dirname "$0")/started") = 1 ] || { echo "Error: fichier illisible"; exit 2; }`
  const { open, write, replace, pannes } = openPreviews(installOfficeTool(`${failing}\n${WORKING_TOOL}`))
  const file = write("a.xlsx")
  const { url, bail } = await open(file)
  replace(file, "autre")
  await vi.waitUntil(() => pannes.length > 0, eventually)
  // Two messages in one: what the new process said at its end, behind the session's words for a
  // change of file that failed.
  const raison =
    "l’aperçu n’a pas pu suivre le fichier remplacé : L’aperçu s’est arrêté (code 2) : Error: fichier illisible"
  // The address is still that of the first process, since a new one is set only once its process
  // is ready.
  expect(pannes).toEqual([{ projectId: "chantier", fichier: file, url, baux: [bail], raison }])
})

it("leaves nothing behind when it is released while it follows a replaced file", async () => {
  const tool = installOfficeTool()
  const { open, liberer, write, replace, pannes, renewals } = openPreviews(tool)
  const file = write("a.xlsx")
  const { bail } = await open(file)
  replace(file, "autre")
  // The old process has been told to leave and the new one has started but may not be ready. The
  // release must end both, and the start that it breaks off must not be reported as a failure.
  await vi.waitUntil(() => tool.started().length === 2, eventually)
  liberer(bail)
  await vi.waitUntil(() => tool.running().length === 0, eventually)
  expect([...pannes, ...renewals]).toEqual([])
})

it("keeps projects apart: one file can’t be shown for two, and a withdrawn folder closes its own previews", async () => {
  const { open, write, pannes, eteindreSous, sessionsVivantes } = openPreviews()
  const [a, b] = [write("a.xlsx"), write("b.xlsx")]
  const { url, bail } = await open(a)
  await open(b, undefined, "voisin")
  // Sessions are kept by project and file, so the neighbour gets a process of its own; the refusal
  // is the tool's, passed on as the detail.
  await expect(open(a, undefined, "voisin")).rejects.toThrow("is already being watched")

  eteindreSous("chantier", dirname(a), "autorisation révoquée")
  expect(pannes).toEqual([
    { projectId: "chantier", fichier: a, url, baux: [bail], raison: "autorisation révoquée" },
  ])
  // The file b lies in the withdrawn folder too, but its preview belongs to the neighbour.
  expect(sessionsVivantes()).toMatchObject([{ projectId: "voisin", fichier: b }])
  expect(await read((await open(a, undefined, "voisin")).url)).toBe("a.xlsx")
})

it("lets frames load a preview that is ready, and tells its panel of those that don't", async () => {
  const { open, write, pannes, estUrlApercuActive, signalerRefusDeCadre } = openPreviews()
  const file = write("a.xlsx")
  const { url, bail } = await open(file)
  const { port } = new URL(url!)
  // The whole origin counts, path and query don't: another name for the same host, another scheme
  // or one more digit in the port is refused.
  const addresses = {
    [`${url}/feuille?n=2`]: true,
    [`http://localhost:${port}`]: false,
    [`https://127.0.0.1:${port}`]: false,
    [`http://127.0.0.1:${port}0`]: false,
    "http://127.0.0.1": false,
    "about:blank": false,
    "": false,
  }
  for (const [address, isActive] of Object.entries(addresses)) {
    // Compared with its address beside it, so that a failure names the one at fault.
    expect([address, estUrlApercuActive(address)]).toEqual([address, isActive])
  }

  // For a refusal the port is enough to find the session, even under a host name that frames may
  // not load. The second address has no port of its own, so its notice names no project, file or
  // lease.
  signalerRefusDeCadre(`http://localhost:${port}/`)
  signalerRefusDeCadre("https://exemple.fr/", "refusé")
  expect(pannes).toEqual([
    {
      projectId: "chantier",
      fichier: file,
      url: `http://localhost:${port}/`,
      baux: [bail],
      raison: "L’aperçu n’a pas pu s’afficher dans le panneau.",
    },
    { projectId: "", fichier: "", url: "https://exemple.fr/", baux: [], raison: "refusé" },
  ])
})

it("ends its processes when the desktop process is killed", async () => {
  const tool = installOfficeTool()
  const { write } = openPreviews(tool)
  // A program for a second Node process: with « -e », the arguments after it start at index 1. It
  // prints the address once the preview is ready.
  const program = `
    import { createLivePreviews } from ${JSON.stringify(join(import.meta.dirname, "livePreviews.ts"))}
    const [toolPath, filePath] = process.argv.slice(1)
    const previews = createLivePreviews({ exigerCheminAutorise: async () => filePath, resolveOfficecli: () => toolPath })
    console.log((await previews.demarrer({ projectId: "chantier", filePath })).url)`
  const desktop = spawn(
    process.execPath,
    ["--input-type=module", "-e", program, tool.path, write("a.xlsx")],
    { stdio: ["ignore", "pipe", "inherit"] },
  )
  onTestFinished(() => void desktop.kill("SIGKILL"))
  const [printed] = await once(desktop.stdout, "data")
  const url = String(printed).trim()
  expect(await read(url)).toBe("a.xlsx")
  // This signal leaves the program no chance to clean up, so only what stands by outside it can
  // end the tool.
  desktop.kill("SIGKILL")
  await expect.poll(() => read(url).catch(() => "plus rien"), eventually).toBe("plus rien")
})
