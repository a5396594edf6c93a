/*
 * Offers one tool that hands a web page to the model as text. The address goes by POST to a
 * process on the loopback interface, which answers with the page's HTML; that HTML is turned into
 * text with its link targets written out, then cut to the piece asked for. Failures are thrown as
 * errors whose message is meant for the model. The port and the secret come from the environment,
 * and without them the list of tools is empty.
 */
import { fromHtml } from "hast-util-from-html"
import { toText } from "hast-util-to-text"
import { visit } from "unist-util-visit"
import { z } from "zod"
import { cutPiece } from "./cutPiece.ts"
import { material } from "./material.ts"
import { type Tool, tool } from "./tools.ts"

/** What the desktop process answers of a page. */
interface ReferencePage {
  html: string
  finalUrl: string
  /**
   * What the site answered, which can be an error even when the desktop process itself answered
   * well.
   */
  status: number
  warnings: string[]
}

/** Reads public pages through the desktop process, which keeps them from reaching this machine; none without it. */
export function referenceTools(environment: NodeJS.ProcessEnv, fetch: typeof globalThis.fetch): Tool[] {
  const { ORVEL_REFERENCE_PORT: port, ORVEL_REFERENCE_SECRET: secret } = environment
  // An empty value counts as missing, like an absent one.
  if (!port || !secret) return []

  async function readPage(url: string, signal: AbortSignal): Promise<ReferencePage> {
    const answer = await fetch(`http://127.0.0.1:${port}/reference`, {
      method: "POST",
      headers: { authorization: `Bearer ${secret}` },
      body: JSON.stringify({ url }),
      signal,
    })
    // Tested before the body is parsed, so this answer needs no JSON; other failures must carry
    // their reason in an error field.
    if (answer.status === 429) throw new Error("D’autres pages sont en cours de lecture : réessaie ensuite.")
    const page = await answer.json()
    if (!answer.ok) throw new Error(page.error)
    return page
  }

  return [
    tool({
      name: "read_reference_page",
      description:
        "Lit une page publique du Web dont tu connais l’adresse : norme, règlement, fiche d’un fabricant. N’écris dans l’adresse aucune information du projet.",
      input: z.object({
        adresse: z.string().describe("Adresse complète, en http ou https."),
        debut: z.number().int().min(0).default(0).describe("Où reprendre la lecture."),
      }),
      async run({ adresse, debut }, { signal }, tell, callId) {
        const step = { callId, name: "read_reference_page", titre: "Lecture d’une page de référence" }
        tell({ type: "tool_call", ...step, detail: adresse })
        // The turn's signal goes down to fetch, so stopping the turn also stops the wait for the
        // page.
        const { html, finalUrl, status, warnings } = await readPage(adresse, signal)
        // Links are resolved against the final address, since after a redirect the one asked for
        // would give wrong targets.
        const text = textOf(html, finalUrl)
        if (text === "") throw new Error("Cette page n’a pas de texte lisible.")
        // The offset counts characters of the extracted text, not of the HTML. A change in textOf
        // therefore shifts the positions given to the model in earlier answers.
        const { piece, rest, summary } = cutPiece(text, debut)
        tell({ type: "tool_result", ...step, summary, detail: `${summary} sur ${text.length}` })
        // A site error does not stop the reading: its page is still given, with this note. The
        // false or empty entries are dropped by the filter below.
        const notes = [status >= 400 && `Le site a répondu par une erreur (${status}).`, ...warnings, rest]
        return [material("page", { adresse: finalUrl }, piece), ...notes].filter(Boolean).join("\n\n")
      },
    }),
  ]
}

/** The text as a reader sees it, each link followed by its address: the rest of a text is often one click away. */
function textOf(html: string, address: string): string {
  const page = fromHtml(html)
  visit(page, "element", ({ tagName, properties, children }) => {
    const target = tagName === "a" ? URL.parse(String(properties.href ?? ""), address) : null
    // Leaves out mail or script links, and links to a place within a page.
    if (target && /^https?:$/.test(target.protocol) && !target.hash)
      children.push({ type: "text", value: ` [${target}]` })
  })
  // Trimmed so that a page of blanks gives an empty string, which the caller refuses.
  return toText(page).trim()
}
