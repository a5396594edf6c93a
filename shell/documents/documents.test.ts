import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from "node:fs"
import { basename, dirname, join } from "node:path"
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { openFile } from "./openFile.ts"
import { preparerOuverture } from "./ouvertureDocument.ts"
import { saveFile } from "./saveFile.ts"

const base64Data = Buffer.from("contenu").toString("base64")

it.each([
  [undefined, "document.pdf"],
  ["Plan RDC.PDF", "Plan RDC.PDF"],
  ["../../etc/PV.docx", "PV.docx"],
  ["C:\\lot: 3\u0007.xlsx", "C__lot_ 3_.xlsx"],
  ["facture.exe.pdf", "facture.exe.pdf"],
])("opens %j as %s", (fileName, name) => {
  const opening = preparerOuverture({ fileName, base64Data }, "/tmp")
  expect("cible" in opening && basename(opening.cible)).toBe(name)
})

it.each([
  [{ fileName: "a.pdf" }, "contenu absent"],
  [null, "contenu absent"],
  [{ fileName: "a.pdf.exe", base64Data }, "type de document non ouvert : « .exe »"],
  [{ fileName: "a.html", base64Data }, "type de document non ouvert : « .html »"],
  [{ fileName: ".pdf", base64Data }, "type de document non ouvert : « .? »"],
  [{ fileName: `${"a".repeat(200)}.pdf`, base64Data }, "type de document non ouvert : « .? »"],
  [{ fileName: "a.pdf", base64Data: "" }, "document vide"],
  [{ fileName: "a.pdf", base64Data: "A".repeat(280 * 2 ** 20) }, "document trop volumineux"],
])("refuses to open a document (%#)", (request, refus) => {
  expect(preparerOuverture(request, "/tmp")).toEqual({ refus })
})

it("gives each opening a private folder that no other account can block", async () => {
  const temporary = temporaryFolder()
  const runtime = createFakeRuntime({ folders: { temporary } })
  const request = { fileName: "PV.pdf", base64Data }
  const copies = await Promise.all([openFile(runtime, request), openFile(runtime, request)])
  expect(runtime.openedPaths.toSorted()).toEqual(copies.toSorted())
  for (const copy of copies) {
    expect(readFileSync(copy!, "utf8")).toBe("contenu")
    expect(statSync(copy!).mode & 0o777).toBe(0o600)
    expect(statSync(dirname(copy!)).mode & 0o777).toBe(0o700)
    expect(dirname(dirname(copy!))).toBe(temporary)
  }
  expect(new Set(copies).size).toBe(2)

  runtime.answers.openPath = "aucune application"
  expect(await openFile(runtime, request)).toBeNull()
})

it("replaces a file whole: whoever was reading it still has all of the former one", async () => {
  const folder = temporaryFolder()
  const path = join(folder, "PV.pdf")
  writeFileSync(path, "ancien PV, plus long", { mode: 0o640 })
  const reader = openSync(path, "r")
  const runtime = createFakeRuntime({ answers: { saveFile: path } })
  const window = await runtime.openWindow({
    title: "",
    width: 1,
    height: 1,
    backgroundColour: "",
    address: "",
  })

  expect(await saveFile(runtime, window, { base64Data })).toBe(path)
  expect(readFileSync(path, "utf8")).toBe("contenu")
  expect(readFileSync(reader, "utf8")).toBe("ancien PV, plus long")
  expect(statSync(path).mode & 0o777).toBe(0o640)
  closeSync(reader)

  runtime.answers.saveFile = join(folder, "dossier")
  mkdirSync(join(folder, "dossier"))
  await expect(saveFile(runtime, window, { base64Data })).rejects.toThrow()
  expect(readdirSync(folder).toSorted()).toEqual(["PV.pdf", "dossier"])
  expect(existsSync(path)).toBe(true)
})

it("asks nothing when there is nothing to save, or no window to ask in", async () => {
  const runtime = createFakeRuntime()
  expect(await saveFile(runtime, null, { base64Data })).toBeNull()
  expect(runtime.shownDialogs).toEqual([])
})
