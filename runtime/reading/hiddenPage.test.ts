/*
 * Checks with a real browser that a hidden page gets only what the test answers. One helper serves
 * HTML from a map of paths and records the requests; the other listens on the loopback address for
 * traffic that goes round those answers. Clean-up is registered with each helper, and it also
 * checks that the browser left nothing on the disk.
 */
import { createSocket } from "node:dgram"
import { once } from "node:events"
import { mkdtempSync, readdirSync, rmSync } from "node:fs"
import { createServer, type AddressInfo } from "node:net"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, it, onTestFinished, vi } from "vitest"
import { openHiddenPage } from "./hiddenPage.ts"
import { endIsolatedBrowsers } from "./isolatedBrowser.ts"

/** Opens a page made of these files. */
async function open(files: Record<string, string>) {
  const asked: string[] = []
  const ending = new AbortController()
  const disk = mkdtempSync(join(tmpdir(), "orvel-test-"))
  // On POSIX systems `tmpdir()` follows this variable, so temporary folders made from here on land
  // where the final check looks.
  vi.stubEnv("TMPDIR", disk)
  onTestFinished(async () => {
    vi.unstubAllEnvs()
    // Aborting starts closing the browser without waiting for it; the next call waits, and only
    // then can the folder be expected empty.
    ending.abort()
    await endIsolatedBrowsers()
    expect(readdirSync(disk)).toEqual([])
    rmSync(disk, { recursive: true })
  })
  const page = await openHiddenPage(async ({ url, method }) => {
    asked.push(`${method} ${url}`)
    // Only the path counts, whatever the host: `/tache` is answered even when asked of the trap's
    // address.
    const body = files[new URL(url).pathname]
    const headers = { "content-type": "text/html; charset=utf-8", "access-control-allow-origin": "*" }
    return { status: body === undefined ? 404 : 200, headers, body: Buffer.from(body ?? "") }
  }, ending.signal)
  return { page, asked, ending }
}

/** Something on this machine that notes whoever reaches it. */
async function setTrap() {
  const reached: string[] = []
  const tcp = createServer((socket) => {
    reached.push("TCP")
    socket.destroy()
  }).listen(0, "127.0.0.1")
  await once(tcp, "listening")
  const { port } = tcp.address() as AddressInfo
  // Takes the port number that the system chose for TCP, so that one address covers both
  // protocols.
  const udp = createSocket("udp4", () => reached.push("UDP")).bind(port, "127.0.0.1")
  await once(udp, "listening")
  onTestFinished(() => {
    tcp.close()
    udp.close()
  })
  return { address: `127.0.0.1:${port}`, reached }
}

it("gives a page no way out but the requests that we answer", async () => {
  const { address, reached } = await setTrap()
  // Each statement tries one way out and notes what came of it. The alert comes first: left
  // unanswered, it would hold back all the notes after it.
  const { page, asked } = await open({
    "/": `<link rel="preconnect" href="http://${address}">
      <img src="file:///etc/passwd">
      <p id="results"></p>
      <script>
        const results = document.getElementById("results")
        const note = (text) => (results.textContent += text + " ")
        alert("Personne ne répondra.")
        note("fenêtre:" + open("http://${address}/fenetre"))
        new WebSocket("ws://${address}").onerror = () => note("socket:fermée")
        new WebTransport("https://${address}").ready.catch(() => note("transport:fermé"))
        const peer = new RTCPeerConnection({ iceServers: [
          { urls: "stun:${address}" },
          { urls: "turn:${address}?transport=tcp", username: "a", credential: "b" },
        ] })
        peer.createDataChannel("a")
        peer.onicecandidate = ({ candidate }) => note("pair:" + candidate?.candidate)
        peer.createOffer().then((offer) => peer.setLocalDescription(offer))
        Notification.requestPermission().then((answer) => note("notifications:" + answer))
        const source = 'new WebSocket("ws://${address}"); fetch("http://${address}/tache").then(({ status }) => postMessage(status))'
        new Worker(URL.createObjectURL(new Blob([source]))).onmessage = ({ data }) => note("tâche:" + data)
      </script>`,
    "/tache": "",
  })
  await page.load("https://exemple.fr/")
  // Notes arrive in no fixed order, so this polls until there are six, the peer connection's among
  // them, and sorts them for comparison.
  const results = await vi.waitUntil(async () => {
    const { markup } = await page.read(100_000)
    const text = /<p id="results">(.*?) ?<\/p>/.exec(markup!)![1]!
    return text.includes("pair:") && text.split(" ").length >= 6 && text.split(" ").sort()
  })
  // `pair:undefined` comes from the event that ends the search for candidates, whose candidate is
  // null. A real candidate would add words of its own and break the equality.
  expect(results).toEqual([
    "fenêtre:null",
    "notifications:denied",
    "pair:undefined",
    "socket:fermée",
    "transport:fermé",
    "tâche:200",
  ])
  // The worker's fetch aimed at the trap itself, yet it was answered from the map, which is why it
  // appears here and the trap heard nothing.
  expect(asked.sort()).toEqual(["GET http://" + address + "/tache", "GET https://exemple.fr/"])
  expect(reached).toEqual([])
})

it("reads a site that has no HTTPS, as it stands after its scripts", async () => {
  // The second page replaces its own `outerHTML`, so a read made among the page's scripts would
  // return "faux" instead of the text awaited below.
  const { page, asked } = await open({
    "/": `<script>location.href = "/suite#titre"</script>`,
    "/suite": `<p></p><script>
      document.querySelector("p").textContent = "Écrit par la page"
      Object.defineProperty(document.documentElement, "outerHTML", { value: "faux" })
    </script>`,
  })
  await page.load("http://exemple.fr/")
  // The first page leaves by script, so a read may fail midway or still see the old document; both
  // cases lead to another try.
  const read = await vi.waitUntil(async () => {
    const found = await page.read(1000).catch(() => null)
    return found?.markup?.includes("Écrit par la page") && found
  })
  expect(read.address).toBe("http://exemple.fr/suite#titre")
  // The markup is longer than 10 characters, so it is withheld whole rather than cut.
  expect((await page.read(10)).markup).toBeNull()
  // The fragment shows in the page's address but is no part of the request.
  expect(asked).toEqual(["GET http://exemple.fr/", "GET http://exemple.fr/suite"])
})

it("ends a page that never lets go", async () => {
  const { page, ending } = await open({ "/": "<script>for (;;);</script>" })
  // Not awaited yet: the endless script keeps the load from finishing, and only the abort below,
  // by closing the browser, settles this promise.
  const loading = page.load("https://exemple.fr/")
  setTimeout(() => ending.abort(), 200)
  await expect(loading).rejects.toThrow("arrêté")
})
