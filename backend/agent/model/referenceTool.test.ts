/*
 * Runs the page-reading tool against a fake fetch, so no desktop process or network is needed. The
 * helper builds the tool, runs it once and hands back both the text for the model and the requests
 * that were sent. The cases cover the exact request and layout of a normal page, reading in
 * pieces, the reasons given on failure, and the absence of the tool without its settings.
 */
import { expect, test } from "vitest"
import type { Turn } from "../engine.ts"
import { referenceTools } from "./referenceTool.ts"

const ENVIRONMENT = { ORVEL_REFERENCE_PORT: "4100", ORVEL_REFERENCE_SECRET: "secret" }
/**
 * The relative link, the table and the warning each leave a trace in the expected text, while the
 * title and the style must leave none.
 */
const PAGE = {
  html: `<html><head><title>DTU</title><style>p {}</style></head><body><h1>Relevés</h1>
    <p>Hauteur <a href="suite.html">minimale</a></p>
    <table><tr><th>Support</th><th>Hauteur</th></tr><tr><td>Béton</td><td>15 cm</td></tr></table></body></html>`,
  finalUrl: "https://exemple.fr/dtu/",
  status: 200,
  incomplete: true,
  warnings: ["1 ressource(s) non obtenue(s) pendant le rendu."],
}

/** Reads a page whose reader gives this answer. */
async function read(status: number, body: object, input: object = { adresse: PAGE.finalUrl }) {
  // Kept so that a test can check the address, the secret and the body that were sent.
  const calls: [unknown, RequestInit | undefined][] = []
  const [tool] = referenceTools(ENVIRONMENT, async (address, options) => {
    calls.push([address, options])
    // This is the status of the desktop process; the status of the site itself travels in the
    // body, as in PAGE.
    return Response.json(body, { status })
  })
  const { signal } = new AbortController()
  const text = await tool!.run(input, { signal } as Turn, () => {}, "appel")
  return { text, calls }
}

test("a reference page gives its text, its tables and where its links lead", async () => {
  const { text, calls } = await read(200, PAGE)
  // The body is compared as a string, so the request must hold the url and nothing else.
  expect(calls).toMatchObject([
    [
      "http://127.0.0.1:4100/reference",
      { method: "POST", headers: { authorization: "Bearer secret" }, body: `{"url":"${PAGE.finalUrl}"}` },
    ],
  ])
  expect(text).toBe(`<page adresse="https://exemple.fr/dtu/">
Relevés

Hauteur minimale [https://exemple.fr/dtu/suite.html]

Support\tHauteur
Béton\t15 cm
</page>

1 ressource(s) non obtenue(s) pendant le rendu.`)
})

test("a long page is read piece by piece", async () => {
  const long = { ...PAGE, html: "a".repeat(50_000), warnings: [] }
  // No warnings here, so the note on what remains is the last thing in the text.
  expect((await read(200, long)).text).toMatch(/<\/page>\n\n\[La suite commence à 40000, sur 50000\.\]$/)
  // Resuming at 40000 of 50000 leaves 10000 characters, and the closing tag ends the text because
  // nothing remains to announce.
  const { text } = await read(200, long, { adresse: PAGE.finalUrl, debut: 40_000 })
  expect(text).toMatch(/^<page .*>\na{10000}\n<\/page>$/)
})

test.each([
  [422, { error: "Hôte privé refusé." }, "Hôte privé refusé."],
  [429, {}, "D’autres pages sont en cours de lecture"],
  [200, { ...PAGE, html: "<html><body><embed></body></html>" }, "Cette page n’a pas de texte lisible."],
])("the model learns why a page can't be read (%i)", async (status, body, reason) => {
  // The three reasons come from different places: the body's error, the tool's own message for
  // 429, and the check for empty text after a successful answer.
  await expect(read(status, body)).rejects.toThrow(reason)
})

test("without its reader, the tool isn't offered", () => {
  expect(referenceTools({}, fetch)).toEqual([])
})
