/*
 * Renders pages in the real hidden browser, from a small local server that stands for one public
 * site. Requests go from the page through the traffic bounds and the fetch to the resolver given
 * here, which sends `exemple.fr` to that server and leaves any other host to the usual judgement.
 * The server starts before the tests; the browsers are ended after them.
 */
import { once } from "node:events"
import { createServer } from "node:http"
import type { AddressInfo } from "node:net"
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from "vitest"
import { endIsolatedBrowsers } from "#runtime/reading/isolatedBrowser.ts"
import { renderReference } from "./renderReference.ts"
import { resolvePublic } from "./resolvePublic.ts"

const PAGES: Record<string, string> = {
  "/norme": `<title>DTU 43.1</title><p></p><script type="module">
    const paragraph = document.querySelector("p")
    paragraph.textContent = await (await fetch("/texte")).text()
  </script>`,
  "/texte": "Relevés : 15 cm au moins.",
  "/formulaire": `<script>fetch("/texte", { method: "POST" })</script><img src="/absente.png">`,
  "/sans-fin": `<p>Chantier</p><script>fetch("/attente")</script>`,
  "/longue": "a".repeat(2_000_000),
}

const server = createServer(({ url }, response) => {
  // Left without an answer, so the page that asks for it never becomes quiet.
  if (url === "/attente") return
  if (url === "/deplacee") return response.writeHead(302, { location: "http://127.0.0.1/secret" }).end()
  const page = PAGES[url!]
  response.writeHead(page ? 200 : 404, { "content-type": "text/html; charset=utf-8" }).end(page)
})

beforeAll(() => once(server.listen(0, "127.0.0.1"), "listening"))
afterAll(async () => {
  // An unanswered request may still hold its connection, and `close` alone would wait for it.
  server.closeAllConnections()
  server.close()
  await endIsolatedBrowsers()
})

/** One public site stands on this machine; every other address is judged as always. */
function render(url: string, signal = new AbortController().signal) {
  return renderReference(url, signal, async (raw) => {
    const target = new URL(raw)
    if (target.hostname !== "exemple.fr") return resolvePublic(raw)
    // The port changes for the connection only: the page keeps its address without one, as
    // `finalUrl` shows.
    target.port = String((server.address() as AddressInfo).port)
    return { url: target, address: "127.0.0.1" }
  })
}

describe("a reference page", () => {
  it("gives the text that its scripts bring", async () => {
    const { html, ...about } = await render("http://exemple.fr/norme")
    expect(html).toContain("<p>Relevés : 15 cm au moins.</p>")
    const finalUrl = "http://exemple.fr/norme"
    expect(about).toEqual({ finalUrl, status: 200, incomplete: false, warnings: [] })
  })

  it("leads to nothing private", async () => {
    // The browser follows the redirect, the resolver refuses the new address, and the 502 text
    // becomes the page. It counts as one missing thing.
    expect(await render("http://exemple.fr/deplacee")).toEqual({
      html: expect.stringContaining("Ressource indisponible"),
      finalUrl: "http://127.0.0.1/secret",
      status: 502,
      incomplete: true,
      warnings: ["1 ressource(s) non obtenue(s) pendant le rendu."],
    })
    // Here the first address is itself refused, so the call rejects instead of giving a page.
    await expect(render("http://127.0.0.1/")).rejects.toThrow("Adresse réseau privée ou réservée refusée.")
  })

  it("writes nowhere, and does without what is missing", async () => {
    const { status, warnings } = await render("http://exemple.fr/formulaire")
    expect(status).toBe(200)
    // The POST gets 405 and the image 404: both count as missing, while the page keeps its own
    // 200.
    expect(warnings).toEqual(["2 ressource(s) non obtenue(s) pendant le rendu."])
  })

  it("is taken as it stands when it never settles", async () => {
    // Time passes ten times as fast.
    const now = performance.now.bind(performance)
    // The 8 seconds allowed for settling pass in about 0.8.
    vi.spyOn(performance, "now").mockImplementation(() => now() * 10)
    onTestFinished(() => void vi.restoreAllMocks())
    const { html, incomplete, warnings } = await render("http://exemple.fr/sans-fin")
    expect(html).toContain("Chantier")
    expect(incomplete).toBe(true)
    expect(warnings).toEqual(["La page continue de charger ; capture partielle."])
  })

  it("is refused beyond two million characters", async () => {
    // The text alone reaches the limit, and the tags around it go beyond.
    await expect(render("http://exemple.fr/longue")).rejects.toThrow(
      "Page rendue supérieure à deux millions de caractères.",
    )
  })

  it("ends with the reason that the caller gives", async () => {
    const reason = new Error("Délai du navigateur dépassé.")
    const ending = new AbortController()
    const rendering = render("http://exemple.fr/sans-fin", ending.signal)
    // One second falls within the 8 of settling. `toBe` asks for the very reason given, not the
    // abort error that the interrupted wait throws.
    setTimeout(() => ending.abort(reason), 1000)
    await expect(rendering).rejects.toBe(reason)
  })
})
