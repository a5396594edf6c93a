/*
 * Writes one small XML part per slide, its texts as paragraphs, and zips the parts in memory into
 * a Blob.
 */
import { strToU8, zipSync } from "fflate"

const SLIDES = [
  ["Résidence Les Tilleuls", "Point d’avancement au maître d’ouvrage", "Mars 2025"],
  [
    "Où en est le chantier",
    "Gros œuvre : 82 %, deux semaines d’avance sur le bâtiment B.",
    "Charpente : première travée posée le 4 mars.",
    "Façades : échafaudage en place, enduit à partir du 24 mars.",
  ],
  [],
  [
    "Décisions attendues",
    "Teinte des menuiseries <RAL 7016 & 9010>",
    "Avenant n°3 : garde-corps des balcons",
  ],
]

/** Only what a preview reads of a presentation: the texts of its slides. */
export function meetingSlides(): Blob {
  // The ampersand goes first: replaced last, it would turn a fresh `&lt;` into `&amp;lt;`.
  const escape = (text: string) =>
    text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;")
  // Index 0 becomes slide1.xml. The empty third entry still yields slide3.xml, with no paragraph
  // in it.
  const files = SLIDES.map((texts, index) => {
    const runs = texts.map((text) => `<a:p><a:r><a:t>${escape(text)}</a:t></a:r></a:p>`).join("")
    return [
      `ppt/slides/slide${index + 1}.xml`,
      strToU8(`<p:sld><p:txBody>${runs}</p:txBody></p:sld>`),
    ] as const
  })
  return new Blob([zipSync(Object.fromEntries(files))])
}
