/*
 * Exercises `placerDocument` in real temporary folders, and `nomAcceptable` on a table of names.
 * Each placement test builds its own root with `openRoot`, delivers short texts through `place`,
 * then looks at the outcome and at what the folder holds. Counting the folder's entries also shows
 * that no temporary file stays behind. Only `link` is wrapped, so that a disk without hard links
 * can be imitated.
 */
import { createHash } from "node:crypto"
import {
  mkdirSync,
  readdirSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs"
import type * as fileSystem from "node:fs/promises"
import { link } from "node:fs/promises"
import { join } from "node:path"
import { afterEach, expect, it, vi } from "vitest"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { nomAcceptable } from "./fileNames.ts"
import { type DocumentToPlace, placerDocument } from "./placerDocument.ts"

vi.mock("node:fs/promises", async (importOriginal) => {
  const real = await importOriginal<typeof fileSystem>()
  return { ...real, link: vi.fn(real.link) }
})
// Brings the real `link` back, or the refusal set by one case would carry over to the next.
afterEach(() => void vi.mocked(link).mockReset())

function openRoot() {
  // `placerDocument` needs a real root: if the temporary folder were reached through a link, the
  // comparison with real paths would refuse it.
  const racine = join(realpathSync(temporaryFolder()), "Chantier")
  mkdirSync(racine)
  // Size and hash match the text by default, and `given` comes last, so a test can falsify either.
  // Each call makes a new generator, as one can be read only once.
  const place = (text: string, given: Partial<DocumentToPlace> = {}) =>
    placerDocument({
      racine,
      nom: "Récap.xlsx",
      octets: Buffer.byteLength(text),
      sha256: createHash("sha256").update(text).digest("hex"),
      contenu: (async function* () {
        yield Buffer.from(text)
      })(),
      ...given,
    })
  const write = (name: string, text: string) => writeFileSync(join(racine, name), text)
  const read = (name: string) => readFileSync(join(racine, name), "utf8")
  return { racine, place, write, read }
}

/**
 * `EPERM` isn't `EEXIST`, so `publierSansEcraser` doesn't take the name for taken and goes on to
 * its reservation by an empty file.
 */
const withoutLinks = () =>
  vi.mocked(link).mockRejectedValue(Object.assign(new Error("link"), { code: "EPERM" }))

const DISKS: [string, () => unknown][] = [
  ["a disk with links", () => undefined],
  ["a disk without links", withoutLinks],
]

it.each(DISKS)("writes beside the user's file, and recognises its own work: %s", async (_disk, prepare) => {
  prepare()
  const { racine, place, write, read } = openRoot()
  const plain = join(racine, "Récap.xlsx")
  const beside = (name: string) => {
    const ecritSous = join(racine, name)
    return { chemin: ecritSous, collision: { existant: plain, ecritSous } }
  }
  expect(await place("un")).toEqual({ chemin: plain })
  expect(statSync(plain).mode & 0o777).toBe(0o600)
  expect(await place("un")).toEqual({ chemin: plain })

  write("Récap.xlsx", "celui de l’utilisateur")
  expect(await place("un")).toEqual(beside("Récap (Orvel).xlsx"))
  expect(await place("un")).toEqual(beside("Récap (Orvel).xlsx"))
  // "deux" matches neither the user's file nor the "un" under the first variant, so the search
  // reaches n = 2.
  expect(await place("deux")).toEqual(beside("Récap (Orvel 2).xlsx"))
  expect(read("Récap.xlsx")).toBe("celui de l’utilisateur")
  expect(read("Récap (Orvel).xlsx")).toBe("un")
  expect(readdirSync(racine)).toHaveLength(3)
})

it("takes a name written with the other form of its accents for the same name", async () => {
  const { racine, place, write } = openRoot()
  const [composed, decomposed] = [`Récap.xlsx`.normalize("NFC"), `Récap.xlsx`.normalize("NFD")]
  write(decomposed, "un")
  // The path returned may be the decomposed one, that of the file found, hence the normalising
  // before the comparison.
  expect((await place("un", { nom: composed })).chemin.normalize()).toBe(join(racine, composed))
  expect(await place("deux", { nom: composed })).toHaveProperty("collision")
  expect(readdirSync(racine)).toHaveLength(2)
})

it.each(DISKS)("lets deliveries of one document end as one file: %s", async (_disk, prepare) => {
  prepare()
  const { racine, place } = openRoot()
  // One delivery gets the name; the seven others find it taken, compare contents and return the
  // same path. Without links this needs the reservation to be synchronous: an empty file seen
  // midway would send a delivery on to a variant.
  const placements = await Promise.all(Array.from({ length: 8 }, () => place("un")))
  expect(new Set(placements.map(({ chemin }) => chemin)).size).toBe(1)
  expect(readdirSync(racine)).toEqual(["Récap.xlsx"])
})

it("gives up when every name is taken", async () => {
  const { racine, place, write } = openRoot()
  // Fills the 51 names that are tried: n = 0 gives `a.pdf`, 1 gives `a (Orvel).pdf`, 50 gives `a
  // (Orvel 50).pdf`.
  for (let n = 0; n <= 50; n += 1) write(`a${["", " (Orvel)"][n] ?? ` (Orvel ${n})`}.pdf`, "autre")
  await expect(place("un", { nom: "a.pdf" })).rejects.toThrow("aucun nom libre dans le dossier autorisé")
  expect(readdirSync(racine)).toHaveLength(51)
})

it("makes the folder asked for, inside the root only", async () => {
  const { racine, place } = openRoot()
  const outside = join(racine, "..", "Ailleurs")
  mkdirSync(outside)
  symlinkSync(outside, join(racine, "lien"))
  symlinkSync(join(outside, "absent"), join(racine, "rompu"))
  const demande = join(racine, "Lots", "x", "..", "03")
  expect((await place("un", { dossierDemande: demande })).chemin).toBe(join(racine, "Lots/03/Récap.xlsx"))
  for (const dossierDemande of [
    outside,
    join(racine, "lien", "Lots"),
    join(racine, "rompu", "x"),
    `${racine}-a`,
  ]) {
    // The link's real folder lies outside, the broken link has no real form, and `Chantier-a`
    // merely begins like the root: its nearest existing parent is above it.
    await expect(place("un", { dossierDemande })).rejects.toThrow("hors de la racine autorisée")
  }
  expect(readdirSync(outside)).toEqual([])
})

it("never writes through a link", async () => {
  const { racine, place, write, read } = openRoot()
  write("cible.xlsx", "intacte")
  symlinkSync(join(racine, "cible.xlsx"), join(racine, "Récap.xlsx"))
  const refusal = "chemin de destination hors du dossier autorisé"
  await expect(place("un")).rejects.toThrow(refusal)
  expect(read("cible.xlsx")).toBe("intacte")
  // Nor is the document recognised through one.
  renameSync(join(racine, "Récap.xlsx"), join(racine, "Récap.xlsx".normalize("NFD")))
  // The link's target holds these very bytes, so following it would find a match; `lstat` sees a
  // link, and the search goes to the next name.
  expect((await place("intacte")).chemin).toBe(join(racine, "Récap (Orvel).xlsx"))

  // The root itself, replaced since it was chosen.
  const elsewhere = realpathSync(temporaryFolder())
  rmSync(racine, { recursive: true })
  symlinkSync(elsewhere, racine)
  await expect(place("un")).rejects.toThrow(refusal)
  expect(readdirSync(elsewhere)).toEqual([])
})

it("leaves nothing of a document that did not arrive whole, and says what happened", async () => {
  const { racine, place } = openRoot()
  await expect(place("un", { sha256: "0".repeat(64) })).rejects.toThrow("octets corrompus : empreinte ")
  await expect(place("un", { octets: 3 })).rejects.toThrow(
    "livraison invérifiable : 2 octets pour 3 attendus — le fichier a été retiré",
  )
  const cutShort = (async function* () {
    yield Buffer.from("u")
    throw Object.assign(new Error("write"), { code: "ENOSPC" })
  })()
  await expect(place("un", { contenu: cutShort })).rejects.toThrow(
    "écriture impossible : le disque est plein",
  )
  expect(readdirSync(racine)).toEqual([])

  const pulledOut = (async function* () {
    yield Buffer.from("u")
    // Waits for the temporary file to appear, so that the folder vanishes during the write and not
    // before it.
    await expect.poll(() => readdirSync(racine)).toHaveLength(1)
    rmSync(racine, { recursive: true })
    yield Buffer.from("n")
  })()
  // Flushing and reading back both reopen the file by its path, and either may fail first; the
  // text expected is the part their messages share.
  await expect(place("un", { contenu: pulledOut })).rejects.toThrow(
    "le dossier n’est plus là, ou son disque a été retiré",
  )
})

// Several rows sit on the edge of a rule: 180 characters pass and 181 don't; a device name is
// judged up to the first dot, so `nul .txt` is refused but `CONSOLE.txt` isn't. `..` also ends
// with a dot, but the check for reserved names comes first.
it.each([
  [undefined, "nom absent"],
  ["", "nom vide ou trop long"],
  ["a".repeat(181), "nom vide ou trop long"],
  ["a:b.docx", "nom contenant un caractère réservé"],
  ["a\tb.docx", "nom contenant un caractère réservé"],
  ["a/b.docx", "nom contenant un séparateur de chemin"],
  ["a\\b.docx", "nom contenant un séparateur de chemin"],
  ["..", "nom réservé"],
  ["Note.", "nom se terminant par un point ou une espace"],
  ["Note ", "nom se terminant par un point ou une espace"],
  ["con.txt", "nom réservé par Windows (CON)"],
  ["AUX.tar.gz", "nom réservé par Windows (AUX)"],
  ["nul .txt", "nom réservé par Windows (NUL)"],
  ["Lpt¹", "nom réservé par Windows (LPT¹)"],
  ["a".repeat(180), null],
  ["CONSOLE.txt", null],
  ["COM0.txt", null],
  [".notes", null],
  ["Récap final.xlsx", null],
])("judges the name %j: %s", (name, refusal) => {
  expect(nomAcceptable(name)).toBe(refusal)
})
