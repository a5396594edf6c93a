/*
 * Checks which print requests are refused whole, how the orientation is read, and that a title
 * can't add markup to the printed document.
 */
import { expect, it } from "vitest"
import { documentImpression, pagesValides } from "./impressionPages.ts"

/**
 * Accepted as it stands, so cases built on it are refused for what they add or change.
 */
const src = "data:image/png;base64,iVBORw0KGgo="

// One bad page is enough to refuse the others with it, and 201 pages is one above the limit.
it.each([
  ["no request", undefined],
  ["no page", { pages: [] }],
  ["201 pages", { pages: Array.from({ length: 201 }, () => ({ src })) }],
  ["a page without image", { pages: [{ src }, {}] }],
  ["a GIF", { pages: [{ src: "data:image/gif;base64,R0lG" }] }],
  ["a type in capitals", { pages: [{ src: "data:image/PNG;base64,iVBO" }] }],
  ["a broken line", { pages: [{ src: "data:image/png;base64,iVBO\nRw0K" }] }],
  ["markup after the image", { pages: [{ src: `${src}"><script>` }] }],
  ["more than 400 MiB", { pages: Array.from({ length: 2 }, () => ({ src: src.padEnd(2 ** 28, "A") })) }],
])("refuses %s", (_name, request) => {
  expect(pagesValides(request)).toBeNull()
})

// The string "true" counts as false, like a missing value.
it("turns a sheet only when told so by the boolean", () => {
  const pages = [{ src, paysage: true }, { src, paysage: "true" }, { src }]
  expect(pagesValides({ pages })?.map(({ paysage }) => paysage)).toEqual([true, false, false])
})

it("writes the title as text", () => {
  // Takes just the first piece from the generator, which already holds the title.
  const [head] = documentImpression("</title><script>", [])
  expect(head).toContain("<title>&lt;/title&gt;&lt;script&gt;</title>")
  expect([...documentImpression(undefined, [])][0]).toContain("<title>Document</title>")
})
