/*
 * Turns the runtime's print options into the parameters of the protocol's `Page.printToPDF`. Paper
 * sizes are converted from millimetres to inches, while margins already come in inches and pass
 * unchanged.
 */
import type { Protocol } from "devtools-protocol"
import type { PdfOptions } from "../desktopRuntime.ts"

const MILLIMETRES_PER_INCH = 25.4
const PAPERS_IN_MILLIMETRES = { A3: [297, 420], A4: [210, 297] } as const

export function pdfParameters(options: PdfOptions): Protocol.Page.PrintToPDFRequest {
  // Papers are upright, width first; landscape travels as its own flag, without swapping the two.
  // A4 gives 210 / 25.4 ≈ 8.27 by 297 / 25.4 ≈ 11.69 inches.
  const [width, height] = PAPERS_IN_MILLIMETRES[options.pageSize]
  const { top, bottom, left, right } = options.marginsInInches
  const { headerTemplate, footerTemplate } = options
  return {
    landscape: options.landscape,
    paperWidth: width / MILLIMETRES_PER_INCH,
    paperHeight: height / MILLIMETRES_PER_INCH,
    preferCSSPageSize: options.preferDocumentPageSize,
    printBackground: options.printBackground,
    marginTop: top,
    marginBottom: bottom,
    marginLeft: left,
    marginRight: right,
    displayHeaderFooter: headerTemplate !== undefined || footerTemplate !== undefined,
    // An absent template would bring the browser's own: the date and the file's address.
    headerTemplate: headerTemplate ?? "<span></span>",
    footerTemplate: footerTemplate ?? "<span></span>",
  }
}
