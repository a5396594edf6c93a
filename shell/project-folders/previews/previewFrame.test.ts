/*
 * Takes a preview through the whole application: a page in a real window asks for it over the
 * desktop bridge, loads it in a frame and collects what it hears. The document's own text is a
 * script that posts a message, so what is heard proves which version was loaded. A local server
 * plays the backend and records the requests that reach it.
 */
import { EventEmitter } from "node:events"
import { mkdirSync, renameSync, writeFileSync } from "node:fs"
import { createServer } from "node:http"
import type { AddressInfo } from "node:net"
import { join } from "node:path"
import { expect, it, onTestFinished } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { evaluate, eventually, startTestApplication } from "#runtime/testing/chromiumTestApplication.ts"
import { planClosing } from "#shell/start-up/closeDesktop.ts"
import { createDesktop } from "#shell/start-up/createDesktop.ts"
import { installOfficeTool } from "./testing/officeTool.ts"

/** Shows previews as the panel does, and notes what the frame and the desktop process tell. */
const PAGE = `<!doctype html><title>Orvel</title>
<iframe sandbox="allow-scripts allow-same-origin"></iframe>
<script>
  const frame = document.querySelector("iframe")
  const heard = []
  addEventListener("message", ({ data }) => heard.push(data))
  orvelDesktop.apercu.surPanne(({ url, raison }) => heard.push(url + " " + raison))
  orvelDesktop.apercu.surRenouvellement(({ url }) => { frame.src = url })
</script>`

/**
 * The text is quoted as JSON, which makes it a valid script string.
 */
const saying = (text: string) => `<script>parent.postMessage(${JSON.stringify(text)}, "*")</script>`

it("shows a document in a frame of the application, and no other address", async () => {
  const tool = installOfficeTool()
  const dialogs = createFakeRuntime().dialogs
  const application = await startTestApplication({
    dialogs,
    keychain: { read: () => null, write: () => undefined },
  })
  onTestFinished(application.quit)
  const folder = join(application.folder, "Chantier")
  const file = join(folder, "métré.xlsx")
  mkdirSync(folder)
  writeFileSync(file, saying("un"))
  dialogs.selectFolder = async () => folder

  /** The backend, which is also another address of this computer. */
  const asked: string[] = []
  // Any request gets the same project, whose working folder is the one that the dialog selects.
  const server = createServer(({ url = "" }, response) => {
    asked.push(url)
    response.end(JSON.stringify({ id: "chantier", workingFolders: [folder] }))
  })
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve))
  const backend = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  onTestFinished(() => void server.close())

  const env = { ORVEL_BRISAL_PORT: new URL(backend).port, OFFICECLI_BIN: tool.path }
  // Carries just the environment and events, so the test's variables and closing stay apart from
  // the real process.
  const host = Object.assign(new EventEmitter(), { env }) as unknown as NodeJS.Process
  const desktop = createDesktop(application.runtime, host, application.write("page.html", PAGE))
  planClosing(desktop, host)
  const window = await desktop.mainWindow.createWindow()
  // The page's script has run once its list exists; before that there is nothing to call.
  await eventually(async () => expect(await evaluate(window, "typeof heard")).toBe("object"))

  await evaluate(
    window,
    `(async () => {
      const { apercu } = orvelDesktop
      await apercu.selectionnerEtAutoriserRacine("chantier")
      await apercu.synchroniser("chantier", "jeton")
      const document = { projectId: "chantier", filePath: ${JSON.stringify(file)}, panneau: "droite" }
      frame.src = (await apercu.demarrer(document)).url
    })()`,
  )
  await eventually(async () => expect(await evaluate(window, "heard")).toEqual(["un"]))

  // Put in place of the first file, not written into it: the preview gets a new address, which the
  // page loads on the renewal notice.
  writeFileSync(`${file}.tmp`, saying("deux"))
  renameSync(`${file}.tmp`, file)
  await eventually(async () => expect(await evaluate(window, "heard")).toEqual(["un", "deux"]))

  await evaluate(window, `void (frame.src = "${backend}/ailleurs")`)
  await eventually(async () =>
    expect(await evaluate(window, "heard.slice(2)")).toEqual([
      `${backend}/ailleurs L’aperçu n’a pas pu s’afficher dans le panneau.`,
    ]),
  )
  // The frame's request for « /ailleurs » isn't among them: it was stopped before it reached the
  // server.
  expect(asked).toEqual(["/api/moex/projects/chantier"])

  // The replaced file's first process has left, and quitting must end the one that remains.
  expect(tool.running()).toHaveLength(1)
  await application.quit()
  expect(tool.running()).toEqual([])
})
