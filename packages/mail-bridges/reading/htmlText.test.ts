/*
 * Pins down the text that `texteDuHtml` (Gmail) and `stripHtml` (Outlook) draw from the same HTML,
 * then holds both to a time limit on one fragment repeated many times.
 */
import { expect, it } from "vitest"
import { stripHtml, texteDuHtml } from "./htmlText.ts"

// Rows hold the HTML, Gmail's text, then Outlook's. They part where only Gmail's reader acts:
// numeric and named entities, the head element, comments. `&amp;lt;` must end as `&lt;`, which
// holds because `&amp;` is decoded last.
it.each([
  ["<p>Bonjour,</p><p>le <b>lot 03</b></p>", "Bonjour, le lot 03", "Bonjour, le lot 03"],
  ["a &amp;lt; b", "a &lt; b", "a &lt; b"],
  ["l&#8217;avis&hellip;", "l’avis…", "l&#8217;avis&hellip;"],
  [
    "&#0; &#x110000; &copy; &toString;",
    "&#0; &#x110000; &copy; &toString;",
    "&#0; &#x110000; &copy; &toString;",
  ],
  ["un\ndeux\n\ntrois&nbsp;&nbsp;quatre", "un\ndeux trois quatre", "un\ndeux trois quatre"],
  ["<STYLE type='a'>b{}</style >Texte<script>x<y</script>", "Texte", "Texte"],
  ["<head><title>Objet</title></head><header>Texte</header>", "Texte", "Objet Texte"],
  ["<!-- a > b -->Texte", "Texte", "b -->Texte"],
  ["5 < 6", "5 < 6", "5 < 6"],
])("reads %j from Gmail and from Outlook", (html, gmail, outlook) => {
  expect(texteDuHtml(html)).toBe(gmail)
  expect(stripHtml(html)).toBe(outlook)
})

it.each(["<", "<!--", "<style>", "<style", "&#", "&", " \n"])(
  "takes no time over a mail made to freeze the application with %j",
  (piece) => {
    const html = piece.repeat(400_000)
    const start = performance.now()
    texteDuHtml(html)
    stripHtml(html)
    expect(performance.now() - start).toBeLessThan(10_000)
  },
)
