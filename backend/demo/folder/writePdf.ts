/*
 * Lays out a titled report with pdf-lib, one A4 page for each text, and returns its bytes.
 */
import { PDFDocument, StandardFonts } from "pdf-lib"

const A4: [width: number, height: number] = [595, 842]
const MARGIN = 60
const SIZE = 11
const LINE = 16

/** One page for each text, in the manner of a plain report. */
export async function writePdf(title: string, pages: string[]): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  document.setTitle(title)
  const [font, bold] = await Promise.all([
    document.embedFont(StandardFonts.Helvetica),
    document.embedFont(StandardFonts.HelveticaBold),
  ])
  for (const [index, text] of pages.entries()) {
    const page = document.addPage(A4)
    // Lengths are in points and `y` counts from the bottom. Text wraps at 595 - 2 × 60 = 475; the
    // title sits at 842 - 60 = 782 and the body starts 40 lower, at 742.
    const place = { x: MARGIN, lineHeight: LINE, maxWidth: A4[0] - 2 * MARGIN }
    page.drawText(title, { ...place, y: A4[1] - MARGIN, size: SIZE + 3, font: bold })
    // The library drops empty lines.
    page.drawText(text.replaceAll("\n\n", "\n \n"), {
      ...place,
      y: A4[1] - MARGIN - 2.5 * LINE,
      size: SIZE,
      font,
    })
    page.drawText(`${index + 1} / ${pages.length}`, { x: A4[0] / 2, y: MARGIN / 2, size: 9, font })
  }
  return document.save()
}
