// @vitest-environment happy-dom
import { afterEach, beforeAll, expect, test, vi } from "vitest"
import type { FolderEntry, FolderListing, OrvelDesktop } from "#common/desktop/orvelDesktop.ts"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { saveLocalConversations, type LocalConversation } from "../conversations/localConversations.ts"
import { FILE_ACCESS_MESSAGES, knownFileErrorText } from "./fileAccessMessages.ts"
import { installFileProviders } from "./installFileProviders.ts"
import { projectImageOrNull } from "./projectImages.ts"
import { saveProjectFileCopy } from "./saveProjectFileCopy.ts"

type Folders = OrvelDesktop["apercu"]

// The providers are installed once for all the tests. Of the two conversations, `tilleuls` belongs
// to project `p` and `libre` to none.
beforeAll(() => {
  vi.spyOn(console, "error").mockImplementation(() => {})
  installFileProviders()
  const conversation = (orvelProjectId?: string) => ({ extra: { orvelProjectId } }) as LocalConversation
  saveLocalConversations({ tilleuls: conversation("p"), libre: conversation() })
})
// Tests that stand for a plain browser set up nothing, and count on no bridge being left from the
// one before.
afterEach(() => delete window.orvelDesktop)

/**
 * Replaces the whole bridge: a second call in the same test drops the methods given by the first.
 * The cast lets a test supply only what it needs.
 */
function desktop(apercu: Partial<Folders>, others: Partial<OrvelDesktop> = {}): void {
  window.orvelDesktop = { apercu, ...others } as OrvelDesktop
}

const file = (chemin: string): FolderEntry => ({
  type: "fichier",
  nom: chemin.split(/[\\/]/).at(-1)!,
  chemin,
})
/**
 * Spreads a file entry first, so that the type that follows turns it into a folder.
 */
const folder = (chemin: string, enfants: FolderEntry[] = []): FolderEntry => ({
  ...file(chemin),
  type: "dossier",
  enfants,
  aDesEnfants: true,
})
/**
 * A complete listing with no further page, unless `more`, spread last, says otherwise.
 */
const listing = (racine: string, entrees: FolderEntry[], more: Partial<FolderListing> = {}) => ({
  racine,
  entrees,
  complet: true,
  lacunes: [],
  suite: null,
  ...more,
})

const { getImageBase64, readFile } = ipcBridge.fs
const IMAGE = { projectId: "p", path: "/a/Façade.PNG" }
const TEXT = { projectId: "p", path: "/a/notes.txt" }
const MB = 1024 * 1024

/**
 * `taille` is separate from the bytes, so that a test can announce one size and deliver another.
 */
function holding(octets: Uint8Array, nom = "", taille = octets.length) {
  desktop({ lireDocument: async () => ({ octets, nom, taille }) })
}

test("an image of the project becomes an address", async () => {
  const lireDocument = vi.fn<Folders["lireDocument"]>(async () => ({
    octets: new Uint8Array([1, 2]),
    nom: "",
    taille: 2,
  }))
  desktop({ lireDocument })
  // Bytes 1 and 2 are `AQI=` in Base64, and the upper-case `.PNG` still gives `image/png`.
  expect(await getImageBase64.invoke(IMAGE)).toBe("data:image/png;base64,AQI=")
  expect(await getImageBase64.invoke({ ...IMAGE, path: String.raw`\\nas\a.jpg` })).toMatch(
    /^data:image\/jpeg/,
  )
  // The channel's `path` reaches the desktop as `filePath`. One matching call is enough here,
  // though two were made.
  expect(lireDocument).toHaveBeenCalledWith({ projectId: "p", filePath: "/a/Façade.PNG" })
})

/**
 * Each row holds a title, the request, the key of the expected message and the set-up run just
 * before. The first two rows have no bridge either, yet expect their own message, so project and
 * path are checked before the bridge. The image row announces 19 MB but delivers one byte over 20
 * MB: the limit holds for the bytes received.
 */
const refusals: [string, () => Promise<unknown>, keyof typeof FILE_ACCESS_MESSAGES, () => void][] = [
  ["no project", () => getImageBase64.invoke({ ...IMAGE, projectId: " " }), "sansProjet", () => {}],
  ["relative path", () => readFile.invoke({ ...TEXT, path: "notes.txt" }), "chemin", () => {}],
  ["in a browser", () => readFile.invoke(TEXT), "pontAbsent", () => {}],
  ["not an image", () => getImageBase64.invoke(TEXT), "pasUneImage", () => holding(new Uint8Array(1))],
  [
    "a link to something else",
    () => getImageBase64.invoke(IMAGE),
    "pasUneImage",
    () => holding(new Uint8Array(1), "a.exe"),
  ],
  [
    "image larger than announced",
    () => getImageBase64.invoke(IMAGE),
    "imageTropLourde",
    () => holding(new Uint8Array(20 * MB + 1), "", 19 * MB),
  ],
  [
    "text over the limit",
    () => readFile.invoke(TEXT),
    "texteTropLourd",
    () => holding(new Uint8Array(2 * MB + 1)),
  ],
  [
    "HTML behind a text's name",
    () => readFile.invoke(TEXT),
    "html",
    () => holding(new Uint8Array(1), "a.HTM"),
  ],
  [
    "an image named as a text",
    () => readFile.invoke(TEXT),
    "pasUnTexte",
    () => holding(new Uint8Array([137, 80, 78, 71, 0])),
  ],
  [
    "copy in a browser",
    () => saveProjectFileCopy({ projectId: "p", filePath: "/a" }),
    "enregistrementAbsent",
    () => {},
  ],
]
test.each(refusals)("%s is refused in its own words", async (_, ask, refusal, prepare) => {
  prepare()
  // The rejection becomes a value to compare. Had the request succeeded, its result would be no
  // known error and the next line would fail.
  const error = await ask().catch((reason: unknown) => reason)
  expect(knownFileErrorText(error)).toBe(FILE_ACCESS_MESSAGES[refusal])
})

test("files are read from the start of the application, though its folders are closed then", async () => {
  // The first synchronisation fails and the second succeeds; each call takes one answer off the
  // list.
  const answers = [Promise.reject(new Error("service absent")), Promise.resolve([])]
  const synchroniser = vi.fn<Folders["synchroniser"]>(() => answers.shift()!)
  const lireDocument = vi.fn<Folders["lireDocument"]>(async () => {
    // Stands for the desktop's refusal: reading fails for as long as the second answer has not
    // been taken.
    if (answers.length > 0) throw new Error("Accès refusé : ce projet n’a pas été synchronisé")
    return { octets: new Uint8Array([97]), nom: "", taille: 1 }
  })
  desktop({ synchroniser, lireDocument })
  // Opened projects are remembered from one test to the next, so this one uses an id of its own.
  const read = () => readFile.invoke({ ...TEXT, projectId: "au démarrage" })
  await expect(read()).rejects.toThrow("Accès refusé")
  // The failed opening was forgotten, so these reads try again, and the two together share a
  // single synchronisation.
  expect(await Promise.all([read(), read()])).toEqual(["a", "a"])
  // One call for the failed read and one for the pair; a third would mean that the pair did not
  // share.
  expect(synchroniser).toHaveBeenCalledTimes(2)
})

test("what failed otherwise has no text for the user, and an image is then left out", async () => {
  desktop({ lireDocument: () => Promise.reject(new Error("EIO")) })
  // `EIO` is not among the known messages, so the screen has to supply its own text.
  expect(knownFileErrorText(await readFile.invoke(TEXT).catch((reason: unknown) => reason))).toBeUndefined()
  expect(await projectImageOrNull({ projectId: "p", chemin: "/a/b.png" })).toBeNull()
})

test("a copy bears the name asked, else the file's own", async () => {
  // Answers null, which `saveProjectFileCopy` is expected to hand back.
  const saveFile = vi.fn<OrvelDesktop["saveFile"]>(async () => null)
  const lireDocument = async () => ({ octets: new Uint8Array([1]), nom: "plan.dwg", taille: 1 })
  desktop({ lireDocument }, { saveFile })
  expect(await saveProjectFileCopy({ projectId: "p", filePath: "/a/plan.dwg" })).toBeNull()
  await saveProjectFileCopy({ projectId: "p", filePath: "/a/plan.dwg", nom: "Plan RDC.dwg" })
  // The first call gave no `nom` and keeps the file's name; the second replaces it.
  expect(saveFile.mock.calls.map(([{ fileName }]) => fileName)).toEqual(["plan.dwg", "Plan RDC.dwg"])
})

/**
 * Goes through the channel, so the choice between one folder and the approved roots is tested too.
 */
const workspace = (conversation_id: string, path?: string) =>
  ipcBridge.conversation.getWorkspace.invoke({ conversation_id, path })

test("the tree shows each approved folder, and says which one is out of reach", async () => {
  // One folder can be listed, one throws and one awaits a new authorisation.
  desktop({
    synchroniser: async () => [
      { chemin: "/chantier/Plans", etat: "authorized" },
      { chemin: "E:\\Photos", etat: "authorized" },
      { chemin: "/ancien", etat: "reauthorization-required" },
    ],
    lister: async ({ racine }) => {
      // A failure on one root becomes a node with its own `lecture` message, and the other root is
      // still listed.
      if (racine === "E:\\Photos") throw new Error("ENODEV")
      return listing(racine, [folder("/chantier/Plans/RDC"), file("/chantier/Plans/a.pdf")])
    },
  })
  // The array must match in length as well, which proves that `/ancien` is left out. A root serves
  // as the base of its own entries, hence the full path in the `relativePath` of `RDC`.
  expect(await workspace("tilleuls")).toMatchObject([
    {
      name: "Plans",
      relativePath: "/chantier/Plans",
      isDir: true,
      children: [
        { name: "RDC", relativePath: "/chantier/Plans/RDC", isDir: true, children: [] },
        { name: "a.pdf", fullPath: "/chantier/Plans/a.pdf", isFile: true },
      ],
    },
    {
      name: "Photos",
      fullPath: "E:\\Photos",
      children: [],
      lecture: {
        etat: "inaccessible",
        message: "Photos : dossier inaccessible. Vérifiez que le disque ou le lecteur réseau est disponible.",
      },
    },
  ])
})

test("one folder is read page by page, up to a bound that is told", async () => {
  // Each page holds one file and announces another after it: `/0.pdf`, then `/1.pdf`, without end.
  const lister = vi.fn<Folders["lister"]>(async ({ racine, depuis = 0 }) =>
    listing(racine, [file(`/${depuis}.pdf`)], { suite: depuis + 1 }),
  )
  desktop({ lister })
  const [endless] = await workspace("tilleuls", "/")
  expect(endless!.children!.map(({ relativePath }) => relativePath).slice(0, 2)).toEqual(["0.pdf", "1.pdf"])
  // Reading stops at the bound of 25 pages, one file each, and the folder is marked as partial
  // because a next page was still announced.
  expect([endless!.children!.length, endless!.lecture?.etat]).toEqual([25, "partiel"])

  // Here the first page points to 1 and the second ends the list, so two pages make a whole folder
  // with no `lecture`.
  lister.mockImplementation(async ({ racine, depuis }) => listing(racine, [], { suite: depuis ? null : 1 }))
  expect((await workspace("tilleuls", "/"))[0]!.lecture).toBeUndefined()
})

test("a folder that may not be read gives way to the approved ones", async () => {
  desktop({
    synchroniser: async () => [],
    // The words `Accès refusé` are what `listProjectFolder` looks for to answer null; another
    // error would be thrown on.
    lister: () => Promise.reject(new Error("Accès refusé : dossier hors du projet")),
  })
  // The refusal leads to the approved roots, of which there are none here, hence an empty list.
  expect(await workspace("tilleuls", "/etc")).toEqual([])
  // Without `synchroniser` the roots cannot be read, and that must be an error rather than an
  // empty tree.
  desktop({})
  await expect(workspace("tilleuls")).rejects.toThrow("L’accès natif aux fichiers est indisponible")
  await expect(workspace("libre")).rejects.toThrow("conversation sans projet identifié")
})

// The extension counts in either case, and `.doc` is not among those looked for.
test("the scan finds Office files at any depth, and fails rather than miss one", async () => {
  const lister = vi.fn<Folders["lister"]>(async ({ racine }) =>
    listing(racine, [
      folder("/a/Lots", [file("/a/Lots/DPGF.XLSX"), file("/a/Lots/ancien.doc")]),
      file("/a/CR.docx"),
    ]),
  )
  desktop({ synchroniser: async () => [{ chemin: "/a", etat: "authorized" }], lister })
  const scan = () => ipcBridge.workspaceOfficeWatch.scan.invoke({ conversationId: "tilleuls" })
  // A folder's files come at the folder's place in the list, so the nested workbook precedes
  // `CR.docx`.
  expect(await scan()).toEqual({ files: ["/a/Lots/DPGF.XLSX", "/a/CR.docx"], projectId: "p" })
  // An incomplete listing makes the whole scan fail, with its gaps joined in the message.
  lister.mockResolvedValue(listing("/a", [], { complet: false, lacunes: ["b illisible", "c illisible"] }))
  await expect(scan()).rejects.toThrow("Inventaire incomplet sous /a : b illisible ; c illisible")
})
