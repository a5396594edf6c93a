/*
 * Draws a paginated PDF report by hand, with coordinates in points counted from the bottom left
 * corner of the sheet. `siteReportPdf` adds the pages one by one and carries a height `y` down
 * each of them: `drawTitle` and `drawObservation` draw from a given place and return where the
 * next block starts. The seven observations repeat in turn until a page is full, then the footer
 * is written.
 */
import { PDFDocument, rgb, StandardFonts, type PDFFont, type PDFPage } from "pdf-lib"

const INK = rgb(0.13, 0.16, 0.17)
const GREY = rgb(0.42, 0.46, 0.47)
const ORANGE = rgb(0.93, 0.49, 0)
const LINE = rgb(0.85, 0.87, 0.86)
const SHEET: [number, number] = [595.28, 841.89]
const MARGIN = 48

const OBSERVATIONS = [
  ["02", "Gros œuvre", "Reprendre le ragréage du palier R+1, escalier B : écart de 12 mm relevé à la règle."],
  [
    "03",
    "Charpente métallique",
    "Transmettre les notes de calcul des assemblages avant la pose du portique 4.",
  ],
  [
    "05",
    "Menuiseries extérieures",
    "Remplacer le vitrage rayé du bureau 112 ; pose de l’appui prévue vendredi.",
  ],
  ["07", "Cloisons et doublages", "Fermer les trémies du local technique après le passage des gaines."],
  [
    "09",
    "Plomberie sanitaire",
    "Mettre en pression le réseau d’eau froide du bâtiment A, en présence du bureau de contrôle.",
  ],
  ["10", "Électricité", "Décaler le chemin de câbles du couloir nord, en conflit avec la ventilation."],
  ["12", "Peinture", "Échantillon de teinte à présenter au maître d’ouvrage lors de la prochaine réunion."],
] as const

/** The report of a site meeting, its observations going on from page to page. */
export async function siteReportPdf(pageCount = 3): Promise<Blob> {
  const report = await PDFDocument.create()
  report.setTitle("Compte rendu n°24 — Résidence Les Tilleuls")
  // The standard fonts encode WinAnsi characters only: pdf-lib throws on text that holds another
  // one.
  const fonts = {
    text: await report.embedFont(StandardFonts.Helvetica),
    bold: await report.embedFont(StandardFonts.HelveticaBold),
  }
  for (let number = 1; number <= pageCount; number++) {
    const page = report.addPage(SHEET)
    // The first page starts lower, under the title block: 675.89 instead of 781.89.
    let y = number === 1 ? drawTitle(page, fonts) : SHEET[1] - MARGIN - 12
    // A row takes 64 points, so page 1 holds 9 rows and the others 11. The last row of a full page
    // starts at 141.89 and ends at 77.89, clear of the footer at 34.
    for (let row = 0; y > 130; row++) {
      // Adding the page number shifts the start: page 1 opens with lot 03, page 2 with lot 05.
      const [lot, trade, remark] = OBSERVATIONS[(row + number) % OBSERVATIONS.length]!
      y = drawObservation(page, fonts, y, { lot, trade, remark: `${number}.${row + 1}  ${remark}` })
    }
    page.drawText(`Résidence Les Tilleuls — réunion du 12/03/2025`, {
      x: MARGIN,
      y: 34,
      size: 8,
      font: fonts.text,
      color: GREY,
    })
    page.drawText(`Page ${number} / ${pageCount}`, {
      x: SHEET[0] - MARGIN - 52,
      y: 34,
      size: 8,
      font: fonts.text,
      color: GREY,
    })
  }
  return new Blob([Uint8Array.from(await report.save())], { type: "application/pdf" })
}

interface Fonts {
  text: PDFFont
  bold: PDFFont
}

function drawTitle(page: PDFPage, { text, bold }: Fonts): number {
  const top = SHEET[1] - MARGIN
  page.drawRectangle({ x: MARGIN, y: top - 8, width: 36, height: 4, color: ORANGE })
  page.drawText("Compte rendu de chantier n°24", { x: MARGIN, y: top - 38, size: 21, font: bold, color: INK })
  page.drawText("Résidence Les Tilleuls — 48 logements, 14 rue des Vergers, 69100 Villeurbanne", {
    x: MARGIN,
    y: top - 58,
    size: 10,
    font: text,
    color: GREY,
  })
  const facts = ["Réunion du 12/03/2025", "Semaine 11 sur 62", "Effectif : 23 personnes", "Météo : 9 °C, sec"]
  // Four columns 126 points apart, from x = 48 to x = 426; a longer fact would run into its
  // neighbour.
  for (const [index, fact] of facts.entries())
    page.drawText(fact, { x: MARGIN + index * 126, y: top - 88, size: 9.5, font: bold, color: INK })
  return top - 118
}

function drawObservation(
  page: PDFPage,
  { text, bold }: Fonts,
  y: number,
  { lot, trade, remark }: { lot: string; trade: string; remark: string },
): number {
  page.drawLine({ start: { x: MARGIN, y }, end: { x: SHEET[0] - MARGIN, y }, thickness: 0.6, color: LINE })
  page.drawText(`Lot ${lot}`, { x: MARGIN, y: y - 18, size: 9.5, font: bold, color: ORANGE })
  page.drawText(trade, { x: MARGIN + 44, y: y - 18, size: 9.5, font: bold, color: INK })
  // Wrapped lines fall at y − 33, − 46 and − 59, so a remark of more than three lines would cross
  // the next rule.
  page.drawText(remark, {
    x: MARGIN + 44,
    y: y - 33,
    size: 9.5,
    lineHeight: 13,
    maxWidth: SHEET[0] - 2 * MARGIN - 44,
    font: text,
    color: INK,
  })
  return y - 64
}
