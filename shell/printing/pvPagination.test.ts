/*
 * Checks what is read from a document's HTML, its title, format and page size preference, and how
 * the title is put into the PDF's header.
 */
import { expect, it } from "vitest"
import { formatDe, optionsImpression, titreDe } from "./pvPagination.ts"

// Entities are decoded once, so &amp;lt; gives &lt; and not a bracket, and unknown ones stay. A
// title containing "<" doesn't match, and the search goes on to the next.
it.each([
  ["<TITLE> CR n° 4 &amp; avenant &#39;B&#39; </TITLE>", "CR n° 4 & avenant 'B'"],
  ["<title>&amp;lt; R&eacute;serves</title>", "&lt; R&eacute;serves"],
  ["<title>a<b</title><title>CR</title>", "CR"],
  [`<title>${"x".repeat(300)}</title>`, "x".repeat(160)],
  ["<h1>Sans titre</h1>", ""],
])("reads the title of %s", (html, title) => {
  expect(titreDe(html)).toBe(title)
})

// A format counts as a whole: "A3 landscape" loses its A3 too, because the second word isn't
// recognised.
it.each([
  ['<meta name="orvel-format" content="A3 paysage">', "A3", true],
  ['<META  Name="Orvel-Format"  Content="a3  PORTRAIT" />', "A3", false],
  ['<meta name="orvel-format" content="A5 paysage">', "A4", false],
  ['<meta name="orvel-format" content="A3 landscape">', "A4", false],
  ["", "A4", false],
])("reads the format of %s", (html, pageSize, landscape) => {
  expect(formatDe(html)).toEqual({ pageSize, landscape })
})

// A closing slash or a second space is enough to turn the preference off.
it("lets the document's own page sizes win only when it says so exactly", () => {
  const prefers = (html: string) => optionsImpression(html).preferDocumentPageSize
  expect(prefers('<meta name="orvel-css-pages" content="true">')).toBe(true)
  expect(prefers('<meta name="orvel-css-pages" content="true"/>')).toBe(false)
  expect(prefers('<meta name="orvel-css-pages"  content="true">')).toBe(false)
})

it("writes the title on every page as text, never as markup", () => {
  const { headerTemplate } = optionsImpression("<title>Lot 3 &lt;img src=&quot;x&quot;&gt;</title>")
  expect(headerTemplate).toContain("<span>Lot 3 &lt;img src=&quot;x&quot;&gt;</span><span>Orvel</span>")
})
