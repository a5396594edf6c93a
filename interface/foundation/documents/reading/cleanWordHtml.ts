import DOMPurify from "dompurify"

/** What a converted document may hold: no script, no form, and no address but its own images and headings. */
export function cleanWordHtml(html: string): string {
  return DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ["style", "form"],
    FORBID_ATTR: ["style"],
    ALLOWED_URI_REGEXP: /^#/,
  })
}
