import createSanitizer from "dompurify"
import type { Nodes } from "hast"
import { fromDom } from "hast-util-from-dom"
import { markdownToHtml } from "../text/markdownSyntax.ts"

/** What shapes a text. Styles, forms, frames and everything that runs stay out. */
const TEXT_TAGS =
  "a b blockquote br caption code col colgroup dd del details div dl dt em h1 h2 h3 h4 h5 h6 hr i img input ins kbd li " +
  "mark ol p pre q s samp small span strong sub summary sup table tbody td tfoot th thead tr u ul var"
const TEXT_ATTRIBUTES = "align alt checked class colspan height href open rowspan src start title width"

const sanitizer = createSanitizer(window)

/** A markdown text with the HTML it holds, as a tree of elements that are safe to draw. */
export function readHtml(text: string): Nodes {
  const html = sanitizer.sanitize(markdownToHtml(text), {
    ALLOWED_TAGS: TEXT_TAGS.split(" "),
    ALLOWED_ATTR: TEXT_ATTRIBUTES.split(" "),
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
  // A document of its own, where an image loads nothing.
  return fromDom(new DOMParser().parseFromString(html, "text/html").body)
}
