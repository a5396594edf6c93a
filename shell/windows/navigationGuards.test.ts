/*
 * Checks the navigation guards against a fixed page and one live preview, without opening a
 * window. `guards` builds a fresh guard for each case, with arrays that record what went to the
 * browser and what was reported as refused.
 */
import { expect, it } from "vitest"
import { creerGardes } from "./navigationGuards.ts"

const PAGE = "file:///orvel/interface/index.html#/projets"
const PREVIEW = "http://127.0.0.1:4100/document"

function guards() {
  const outside: string[] = []
  const refusals: unknown[][] = []
  const guard = creerGardes({
    urlCourante: () => PAGE,
    ouvrirExterne: (address) => outside.push(address),
    estUrlApercuActive: (address) => address === PREVIEW,
    signalerRefus: (...refusal) => refusals.push(refusal),
  })
  return { guard, outside, refusals }
}

// A change of route still counts as a reload, since what follows `#` is dropped before comparing;
// `?x=1` remains and makes it another page. Refused addresses go to the browser only when they
// begin with `http:` or `https:`, in either case, so `mailto:` and `file:` lead nowhere.
it.each([
  { address: PAGE, allowed: true, opened: [] },
  { address: PAGE.replace("projets", "demarrage"), allowed: true, opened: [] },
  { address: `${PAGE.split("#")[0]}?x=1#/projets`, allowed: false, opened: [] },
  { address: "https://exemple.fr/a", allowed: false, opened: ["https://exemple.fr/a"] },
  { address: "HTTP://exemple.fr", allowed: false, opened: ["HTTP://exemple.fr"] },
  { address: "mailto:a@exemple.fr", allowed: false, opened: [] },
  { address: "file:///etc/passwd", allowed: false, opened: [] },
  { address: PREVIEW, allowed: false, opened: [PREVIEW] },
  { address: "", allowed: false, opened: [] },
])("main frame towards « $address »: allowed $allowed", ({ address, allowed, opened }) => {
  const { guard, outside } = guards()
  expect(guard.mainFrame(address)).toBe(allowed)
  expect(outside).toEqual(opened)
})

it("opens no window, but hands web links to the browser", () => {
  const { guard, outside } = guards()
  guard.newWindow("https://exemple.fr")
  guard.newWindow("mailto:a@exemple.fr")
  expect(outside).toEqual(["https://exemple.fr"])
})

it("shows live previews in frames, and tells the panel of every other outcome", () => {
  const { guard, outside, refusals } = guards()
  expect(guard.subFrame(PREVIEW)).toBe(true)
  expect(guard.subFrame("https://exemple.fr")).toBe(false)
  guard.subFrameLoadFailed(PREVIEW, "connexion refusée")
  // Adds no entry: `subFrame` already reported this address, and a load failure is told for active
  // previews only. That leaves two refusals, in the order of the calls.
  guard.subFrameLoadFailed("https://exemple.fr", "connexion refusée")
  expect(refusals).toEqual([
    ["https://exemple.fr"],
    [PREVIEW, "L’aperçu n’a pas pu se charger (connexion refusée)."],
  ])
  // A refused frame is never handed to the browser, unlike a refused main page.
  expect(outside).toEqual([])
})
