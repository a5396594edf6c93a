/*
 * Sends forms to the upload route of a freshly started service, then checks where the files land
 * and how a form without one is answered.
 */
import { readFileSync } from "node:fs"
import { basename, relative } from "node:path"
import { expect, test } from "vitest"
import { startTestService } from "#backend/testing/testService.ts"

test("a sent file gets a place of its own among the user's data, whatever it is called", async () => {
  const { call, folder } = await startTestService()
  const send = async (name: string) => {
    const form = new FormData()
    form.set("file", new File([`contenu de ${name}`], name))
    const { body } = await call("POST", "/api/upload", form)
    return body.data.path as string
  }
  // The first two share a name, to show that neither overwrites the other; the third tries to
  // climb out of the folder and holds a null character.
  const [first, second, hostile] = [
    await send("Plan d’étage.pdf"),
    await send("Plan d’étage.pdf"),
    await send("../../../evil\u0000.sh"),
  ]
  expect([first, second].map((path) => basename(path))).toEqual(["Plan d’étage.pdf", "Plan d’étage.pdf"])
  expect(first).not.toBe(second)
  // Exactly three segments may follow the data folder; a path that had climbed out would begin
  // with `..` and fail.
  expect(relative(folder, hostile)).toMatch(/^fichiers-joints[/\\][\w-]+[/\\][^/\\]+$/)
  expect(readFileSync(first, "utf8")).toBe("contenu de Plan d’étage.pdf")
})

test("a form without a file is refused", async () => {
  const { call } = await startTestService()
  expect((await call("POST", "/api/upload", new FormData())).status).toBe(422)
})
