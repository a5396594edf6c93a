// Anyone can send a mail: every step here takes time in proportion to the text, whatever it holds.

const ENTITES: Readonly<Record<string, string>> = {
  eacute: "é",
  egrave: "è",
  ecirc: "ê",
  euml: "ë",
  agrave: "à",
  acirc: "â",
  ccedil: "ç",
  ugrave: "ù",
  ucirc: "û",
  uuml: "ü",
  ocirc: "ô",
  icirc: "î",
  iuml: "ï",
  oelig: "œ",
  Eacute: "É",
  Egrave: "È",
  Ecirc: "Ê",
  Agrave: "À",
  Ccedil: "Ç",
  Ocirc: "Ô",
  laquo: "«",
  raquo: "»",
  rsquo: "’",
  lsquo: "‘",
  ldquo: "“",
  rdquo: "”",
  hellip: "…",
  ndash: "–",
  mdash: "—",
  euro: "€",
  deg: "°",
}

const HIGHEST_CHARACTER = 1_114_111

/** The text of a mail read from Gmail, which gives the sender's HTML as it came. */
export function texteDuHtml(html: string): string {
  const text = withoutTags(withoutElements(withoutComments(html), ["style", "script", "head"]))
    .replaceAll("&nbsp;", " ")
    .replaceAll("&quot;", '"')
    .replaceAll("&apos;", "'")
    .replace(/&#(?:(\d{1,7})|[xX]([\da-fA-F]{1,6}));/g, (reference, decimal, hexadecimal) => {
      const code = decimal ? Number(decimal) : Number.parseInt(hexadecimal, 16)
      return code >= 1 && code <= HIGHEST_CHARACTER ? String.fromCodePoint(code) : reference
    })
    .replace(/&([a-zA-Z]{2,6});/g, (reference, name) =>
      Object.hasOwn(ENTITES, name) ? ENTITES[name]! : reference,
    )
  return withoutSpareSpace(withMarkupCharacters(text))
}

/** The text of a mail read from Outlook. Graph has already turned most mails into text: the backend relies on little. */
export function stripHtml(html: string): string {
  const text = withoutTags(withoutElements(html, ["style", "script"])).replaceAll("&nbsp;", " ")
  return withoutSpareSpace(withMarkupCharacters(text))
}

function withMarkupCharacters(text: string): string {
  return text.replaceAll("&lt;", "<").replaceAll("&gt;", ">").replaceAll("&amp;", "&")
}

function withoutSpareSpace(text: string): string {
  return text.replace(/\s{2,}/g, " ").trim()
}

const withoutComments = (html: string) => replaceClosed(html, /<!--[^]*?-->/g, "-->", "")
const withoutTags = (html: string) => replaceClosed(html, /<[^>]*>/g, ">", " ")

/** Searches no further than the last closing: after it, each opening would be followed to the end for nothing. */
function replaceClosed(text: string, pattern: RegExp, closing: string, replacement: string): string {
  const end = text.lastIndexOf(closing) + closing.length
  return end < closing.length ? text : text.slice(0, end).replace(pattern, replacement) + text.slice(end)
}

function withoutElements(html: string, names: readonly string[]): string {
  return names.reduce(withoutElement, html)
}

function withoutElement(html: string, name: string): string {
  const opening = new RegExp(`<${name}(?=[\\s/>])`, "gi")
  const closing = new RegExp(`</${name}\\s*>`, "gi")
  let result = ""
  let end = 0
  for (let start = opening.exec(html); start; start = opening.exec(html)) {
    closing.lastIndex = opening.lastIndex
    if (!closing.test(html)) break
    result += html.slice(end, start.index)
    end = opening.lastIndex = closing.lastIndex
  }
  return result + html.slice(end)
}
