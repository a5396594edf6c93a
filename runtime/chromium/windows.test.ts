/*
 * Exercises real windows in a running browser: the bridge between page and handlers, the guards on
 * files and navigation, zoom, dropped files, closing and crashes. One application and one local
 * web server serve all the tests, and the windows are closed after each. Tests write a page into
 * the application's folder, open it, run expressions in it with evaluate, and compare what the
 * page saw with what the guards noted. As many effects arrive later than the call that causes
 * them, they are polled for with eventually.
 */
import { createServer, type Server } from "node:http"
import type { AddressInfo } from "node:net"
import { setTimeout as pause } from "node:timers/promises"
import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest"
import type { NavigationGuards } from "../desktopRuntime.ts"
import {
  evaluate,
  eventually,
  startTestApplication,
  type TestApplication,
} from "../testing/chromiumTestApplication.ts"
import type { PageWindow } from "./pageWindow.ts"

let application: TestApplication
let server: Server
let preview: string
/**
 * Shared by all the tests, so a test that counts refusals empties it first.
 */
const refusedFiles: string[] = []

beforeAll(async () => {
  // Answers any path with a page titled after that path, whose link is 300 pixels high from the
  // very top, so that a click near the corner hits it.
  server = createServer((request, response) => {
    response.setHeader("content-type", "text/html")
    response.end(
      `<title>${request.url}</title><body style="margin:0"><a href="https://ailleurs.test/nouvelle" target="_blank" style="display:block;height:300px">lien</a>`,
    )
  })
  // Port 0 lets the system choose a free one, read back on the next line.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve))
  preview = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  application = await startTestApplication()
  application.runtime.guardFileRequests({
    // Addresses are percent-encoded while the folder is a plain path, hence the decoding: a%20b
    // has to match "a b". The final slash keeps out a neighbouring folder whose name merely begins
    // the same.
    allows: (address) => decodeURI(address).startsWith(`file://${application.folder}/`),
    refused: (address) => refusedFiles.push(address),
  })
})

afterEach(async () => {
  await Promise.all(
    application.runtime.windows().map((window) => {
      // Registered before close is called, so that a window that closes at once is still noticed.
      const closed = new Promise<void>((resolve) => window.onClosed(resolve))
      window.close()
      return closed
    }),
  )
})

afterAll(async () => {
  await application.quit()
  server.close()
})

/** Guards as the application sets them, with what they were asked. */
function watchNavigation(isPreview = (address: string) => address.startsWith(`${preview}/apercu`)) {
  // Notes are kept in the order of the calls, each with a word for the guard that was asked: page,
  // cadre, fenêtre or échec.
  const seen: string[] = []
  const note = (text: string) => void seen.push(text)
  const guards: NavigationGuards = {
    mainFrame(address) {
      note(`page ${address}`)
      // Refuses whatever the page asks for. The window's first page still loads, as takeOwnLoad
      // answers for it before this guard is asked.
      return false
    },
    subFrame(address) {
      note(`cadre ${address}`)
      return isPreview(address)
    },
    newWindow: (address) => note(`fenêtre ${address}`),
    subFrameLoadFailed: (address, description) => note(`échec ${address} ${description}`),
  }
  return { seen, guards }
}

test("gives the page one object, before its first script, and frames nothing", async () => {
  // An expression, not a result: pasted into several scripts, it lists the names of whichever
  // window runs it.
  const listNames = "Object.getOwnPropertyNames(window).filter((name) => /orvel/i.test(name)).join()"
  application.write("cadre.html", `<script>parent.found.push(${listNames})</script>`)
  const page = application.write(
    "pont.html",
    `<script>
      window.found = [${listNames}]
      const blank = document.createElement("iframe")
      document.documentElement.append(blank)
      found.push(Object.getOwnPropertyNames(blank.contentWindow).filter((name) => /orvel/i.test(name)).join())
    </script>
    <iframe src="cadre.html"></iframe>
    <iframe srcdoc="<script>parent.found.push(${listNames})</script>"></iframe>`,
  )

  const window = await application.open(page)

  // The first entry comes from the page's own script, before anything else has run. The other
  // three are the blank frame, the one from a file and the srcdoc one, none of which may find the
  // object.
  expect(await evaluate(window, "found")).toEqual(["orvelDesktop", "", "", ""])
})

test("carries requests, failures, bytes and events between a page and its handlers", async () => {
  const { runtime } = application
  runtime.channels.handle("essai:texte", (_window, text) => `${text} !`)
  // 0, 200 and 255 would not survive being carried as plain text, and the name beside them shows
  // that bytes may sit inside an ordinary object.
  runtime.channels.handle("essai:octets", () => ({ octets: new Uint8Array([0, 200, 255]), nom: "é.pdf" }))
  // Large enough to show that a big answer comes through whole: its length and last byte are
  // checked in the page.
  const plan = new Uint8Array(1_000_000).fill(7)
  runtime.channels.handle("essai:plan", () => ({ octets: plan, taille: plan.length }))
  runtime.channels.handle("essai:panne", () => {
    throw new Error("Ce dossier n’existe plus.")
  })
  const window = await application.open(application.write("appels.html", "<p>Appels</p>"), {
    pageArguments: ["--port=3101"],
  })
  // Characters that are awkward to quote or encode, in bulk: the piece is 5 UTF-16 units long, the
  // last sign taking two, so 200,000 of them make 1,000,000 units.
  const long = 'é\u2028"🏗'.repeat(200_000)

  expect(await evaluate(window, "orvelDesktop.pageArguments")).toEqual(["--port=3101"])
  expect(await evaluate(window, `orvelDesktop.request("essai:texte", ${JSON.stringify(long)})`)).toBe(
    `${long} !`,
  )
  expect(
    await evaluate(
      window,
      `orvelDesktop.request("essai:octets").then(({ octets, nom }) => [octets instanceof Uint8Array, ...octets, nom])`,
    ),
  ).toEqual([true, 0, 200, 255, "é.pdf"])
  const counted = `orvelDesktop.request("essai:plan").then(({ octets, taille }) => [octets.length, octets.at(-1), taille])`
  // The page's own fetch is removed first: bytes have to arrive even if a page has replaced that
  // function.
  expect(await evaluate(window, `window.fetch = null, ${counted}`)).toEqual([1_000_000, 7, 1_000_000])
  expect(await evaluate(window, `orvelDesktop.request("essai:panne").catch((error) => error.message)`)).toBe(
    "Ce dossier n’existe plus.",
  )

  await evaluate(
    window,
    `window.heard = []; window.stop = orvelDesktop.on("essai:nouvelle", (news) => heard.push(news))`,
  )
  // The first event has to reach the page before stop() runs there, and the second comes after it,
  // so only rang 1 is heard.
  window.send("essai:nouvelle", { rang: 1 })
  await evaluate(window, "stop()")
  window.send("essai:nouvelle", { rang: 2 })
  expect(await evaluate(window, "heard")).toEqual([{ rang: 1 }])
})

test("reads local files for a page and its workers only where the guard allows", async () => {
  application.write("voisin.txt", "voisin")
  application.write(
    "tache.js",
    `const read = (address) => fetch(address).then((answer) => answer.text(), () => "refusé")
     Promise.all(["voisin.txt", "file:///etc/hostname"].map(read)).then(postMessage)`,
  )
  // The space and the parentheses make sure that a file name needing care in an address still
  // opens.
  const window = await application.open(application.write("fichiers (1).html", "<p>Fichiers</p>"))
  // Drops what earlier tests left, as the refusals are counted below.
  refusedFiles.length = 0

  const read = (address: string) => `fetch("${address}").then((answer) => answer.text(), () => "refusé")`
  expect(await evaluate(window, read("voisin.txt"))).toBe("voisin")
  expect(await evaluate(window, read("file:///etc/hostname"))).toBe("refusé")
  // Builds an expression that adds an element to the page and tells whether it loaded, so that
  // images and scripts go through the same check as fetch.
  const load = (tag: string, attribute: string) =>
    `new Promise((resolve) => {
      const element = document.createElement("${tag}")
      element.onload = () => resolve("chargé")
      element.onerror = () => resolve("refusé")
      element.${attribute} = "file:///usr/share/pixmaps/debian-logo.png"
      document.body.append(element)
    })`
  expect(await evaluate(window, load("img", "src"))).toBe("refusé")
  expect(await evaluate(window, load("script", "src"))).toBe("refusé")
  // One each for the fetch, the image and the script. A missing file would also fail to load; the
  // count proves that the guard was the one to refuse.
  expect(refusedFiles).toHaveLength(3)

  const answer = (worker: string) =>
    `new Promise((resolve) => { (${worker}).onmessage = ({ data }) => resolve(data) })`
  expect(await evaluate(window, answer(`new Worker("tache.js")`))).toEqual(["voisin", "refusé"])
  // This worker comes from memory and has no file of its own, yet its request for a local file
  // must be refused like the others.
  const inMemory = `new Worker(URL.createObjectURL(new Blob(["fetch('file:///etc/hostname').then(() => postMessage('lu'), () => postMessage('refusé'))"])))`
  expect(await evaluate(window, answer(inMemory))).toBe("refusé")
})

test("keeps a window on its page and its frames on previews, whatever asks to leave", async () => {
  const { seen, guards } = watchNavigation()
  const page = application.write("liens.html", "<title>Liens</title><iframe id=cadre></iframe>")
  const window = await application.open(page, { navigation: guards })

  // The void keeps evaluate from being handed the value of the assignment.
  await evaluate(window, `void (location.href = "https://ailleurs.test/")`)
  await evaluate(window, `void (cadre.src = "${preview}/autre")`)
  await evaluate(window, `window.open("https://ailleurs.test/ouverte", "_blank", "noopener")`)
  await evaluate(
    window,
    `document.body.insertAdjacentHTML("beforeend", '<a id=lien target=_blank href="https://ailleurs.test/lien">x</a>'); lien.click()`,
  )
  // One page, one frame and two windows, the second opened by a click on a link rather than by a
  // call.
  await eventually(() => expect(seen).toHaveLength(4))
  // Sorted, because the order in which these separate attempts are judged isn't fixed.
  expect(seen.toSorted()).toEqual([
    `cadre ${preview}/autre`,
    "fenêtre https://ailleurs.test/lien",
    "fenêtre https://ailleurs.test/ouverte",
    "page https://ailleurs.test/",
  ])
  expect(await evaluate(window, "location.href")).toBe(page)

  seen.length = 0
  await evaluate(
    window,
    `new Promise((resolve) => { cadre.onload = resolve; cadre.src = "${preview}/apercu" })`,
  )
  // Refused although it ends like a preview: the default rule wants the server's own port before
  // /apercu, and this address has port 1.
  await evaluate(window, `void (cadre.src = "http://127.0.0.1:1/apercu")`)
  await eventually(() => expect(seen).toEqual([`cadre ${preview}/apercu`, "cadre http://127.0.0.1:1/apercu"]))

  // A blob: address matches none of the patterns that judgeRequests holds, so no guard is asked.
  // The title and the address of the window are checked instead.
  await evaluate(
    window,
    `void (location.href = URL.createObjectURL(new Blob(["<h1>Ailleurs</h1>"], { type: "text/html" })))`,
  )
  await eventually(async () => expect(await evaluate(window, "document.title")).toBe("Essai"))
  expect(window.address()).toBe(page)
})

test("tells a preview that fails to load, and refuses the windows that a preview opens", async () => {
  // Every frame address is allowed here, so that the load itself can fail instead of being
  // refused.
  const { seen, guards } = watchNavigation(() => true)
  const page = application.write(
    "apercu.html",
    `<body style="margin:0"><iframe id=cadre style="border:0" width=400 height=300></iframe>`,
  )
  const window = (await application.open(page, { navigation: guards })) as PageWindow

  // A frame fires load for a failed page as well, so this ends although nothing answers at that
  // address.
  await evaluate(
    window,
    `new Promise((resolve) => { cadre.onload = resolve; cadre.src = "http://127.0.0.1:1/apercu" })`,
  )
  // Accepts whichever connection failure the browser reports, as those descriptions begin with
  // "connexion"; a timeout would not match.
  await eventually(() => expect(seen.at(-1)).toMatch(/^échec http:\/\/127.0.0.1:1\/apercu connexion/))

  await evaluate(
    window,
    `new Promise((resolve) => { cadre.onload = resolve; cadre.src = "${preview}/apercu" })`,
  )
  // A frame just loaded may not take a click yet. Each click that it takes opens a window.
  await vi.waitFor(async () => {
    // The point 50, 50 lies in the frame, 400 by 300 with no border or margin around it, and on
    // the link that fills the top 300 pixels of the preview.
    for (const type of ["mousePressed", "mouseReleased"] as const)
      await window.page.send("Input.dispatchMouseEvent", {
        type,
        x: 50,
        y: 50,
        button: "left",
        clickCount: 1,
      })
    // Fails if no window was refused within 2000 ms, which makes the surrounding waitFor click
    // again.
    await vi.waitUntil(() => seen.at(-1) === "fenêtre https://ailleurs.test/nouvelle", 2000)
  })
  // Being told isn't enough: the refused window must also be gone, leaving the test's own page as
  // the single one.
  await eventually(async () => {
    const { targetInfos } = await window.connection.send("Target.getTargets")
    expect(targetInfos.filter(({ type }) => type === "page")).toHaveLength(1)
  })
})

// The three delays aim at different moments of a navigation; at each of them the close has to go
// through.
test.each([15, 30, 45])("closes a window that has been on its way to a page for %d ms", async (delay) => {
  const page = application.write("route.html", "<p>En route</p>")
  const window = (await application.open(page)) as PageWindow
  const closed = new Promise<void>((resolve) => window.onClosed(resolve))
  // Not awaited, since the window must be closed while this is under way. The added query makes it
  // a new address and so a real load.
  window.page.tell("Page.navigate", { url: `${page}?suite` })
  await pause(delay)
  window.close()
  await closed
})

test("knows where a dropped file or folder lies, and that a page's own file lies nowhere", async () => {
  const page = application.write(
    "depot.html",
    `<body style="height:100vh"><script>
      addEventListener("dragover", (event) => event.preventDefault())
      addEventListener("drop", (event) => { event.preventDefault(); window.files = [...event.dataTransfer.files] })
    </script>`,
  )
  const window = (await application.open(page)) as PageWindow
  const dropped = [`${application.folder}/depot.html`, `${application.folder}/data`]
  // The order is that of a real drag: a page accepts the drop only if it has cancelled dragover,
  // which the listener above does.
  for (const type of ["dragEnter", "dragOver", "drop"] as const)
    await window.page.send("Input.dispatchDragEvent", {
      type,
      x: 50,
      y: 50,
      data: { items: [], files: dropped, dragOperationsMask: 1 },
    })

  const paths = await evaluate(
    window,
    `Promise.all([...files, new File(["x"], "page.txt")].map((file) => orvelDesktop.pathForFile(file)))`,
  )
  // Dropped items give their paths in order; the file that the page made itself gives null.
  expect(paths).toEqual([...dropped, null])
})

test("sets a page's zoom to any factor", async () => {
  const window = await application.open(application.write("zoom.html", "<p>Zoom</p>"))
  expect(await evaluate(window, "orvelDesktop.readZoomFactor()")).toBe(1)
  // Read back in the same expression: the new factor is answered at once, before the browser has
  // applied it.
  expect(await evaluate(window, "orvelDesktop.setZoomFactor(1.15), orvelDesktop.readZoomFactor()")).toBe(1.15)
  // innerWidth counts CSS pixels, which grow with the zoom, so fewer fit: 696 at 1.15 amounts to
  // about 800 at 1. The change comes later than the call, hence the polling.
  await eventually(async () => expect(await evaluate(window, "innerWidth")).toBe(696))
  expect(await evaluate(window, "orvelDesktop.readZoomFactor()")).toBe(1.15)
  // Leaves the factor at 1 for the tests that follow in the same browser.
  await evaluate(window, "orvelDesktop.setZoomFactor(1)")
})

test("reports a page that died, and its bridge works again once reloaded", async () => {
  const gone = vi.fn()
  application.runtime.application.on("pageProcessGone", gone)
  const window = (await application.open(application.write("panne.html", "<p>Panne</p>"))) as PageWindow
  window.page.tell("Page.crash")
  // The reason is the status that the browser gives for the crash; the exit code varies, so any
  // number will do.
  await eventually(() =>
    expect(gone).toHaveBeenCalledWith({ reason: "crashed", exitCode: expect.any(Number) }),
  )

  // Registered after the crash, so the answer can come only from a bridge that works in the
  // reloaded page.
  application.runtime.channels.handle("essai:retour", () => "revenu")
  window.page.tell("Page.reload", {})
  // Evaluating may fail while the page is still reloading, so it is tried until the handler
  // answers.
  await eventually(async () =>
    expect(await evaluate(window, `orvelDesktop.request("essai:retour")`)).toBe("revenu"),
  )
})
