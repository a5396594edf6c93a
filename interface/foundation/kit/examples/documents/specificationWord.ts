/*
 * Composes a Word document in one nested expression and packs it into a Blob. Its single section
 * runs from the title and lot line through an optional photo, a paragraph with a link and the
 * numbered chapters to a closing table of checks. The chapters are generated from the constants
 * below, which is what gives the document its length.
 */
import {
  AlignmentType,
  Document,
  ExternalHyperlink,
  HeadingLevel,
  ImageRun,
  Packer,
  Paragraph,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from "docx"

/**
 * Numbers come from the position in this list, so inserting a chapter renumbers those after it. A
 * chapter yields seven paragraphs, a heading, three clauses and three bullets, hence 49 in all.
 */
const CHAPTERS = [
  "Objet du marché",
  "Pièces contractuelles",
  "Installation et tenue du chantier",
  "Ouvrages de gros œuvre",
  "Étanchéité et relevés",
  "Menuiseries extérieures",
  "Contrôles, essais et réception",
]
const CLAUSE =
  "L’entreprise exécute ses ouvrages selon les plans visés et les normes en vigueur. Elle signale au maître d’œuvre, avant tout commencement, les réserves qu’appelle l’état des supports, faute de quoi elle les accepte sans réserve."
const REQUIREMENTS = [
  "Tolérance de planéité : 5 mm sous la règle de 2 m.",
  "Protection des ouvrages voisins pendant les travaux, remise en état comprise.",
  "Évacuation des gravats chaque vendredi, bordereaux de suivi à l’appui.",
]
/**
 * The first row is the heading: it is set in bold and marked as a table header, which Word repeats
 * when the table runs over a page. Keep three cells in every row.
 */
const CHECKS = [
  ["Contrôle", "Quand", "Par qui"],
  [
    "Essai de mise en eau des terrasses",
    "Avant la protection lourde",
    "L’entreprise, en présence du contrôleur",
  ],
  ["Mesure de l’étanchéité à l’air", "Hors d’eau, hors d’air", "Bureau spécialisé"],
  ["Relevé des aplombs", "À chaque niveau", "Géomètre"],
]

/** The technical clauses of a lot, long enough to scroll. */
export async function specificationWord(photo?: Blob): Promise<Blob> {
  // Without a photo `data` is undefined, and the spread further down then adds an empty list
  // instead of a picture paragraph. With one, the bytes must be JPEG, as the image is declared
  // "jpg". It is drawn at 480 × 320 whatever its own size, so a photo that is not about 3:2 comes
  // out stretched.
  const data = await photo?.arrayBuffer()
  return Packer.toBlob(
    new Document({
      sections: [
        {
          children: [
            new Paragraph({
              text: "Cahier des clauses techniques particulières",
              heading: HeadingLevel.TITLE,
            }),
            new Paragraph({
              alignment: AlignmentType.LEFT,
              children: [
                new TextRun({ text: "Lot 02 — Gros œuvre", bold: true }),
                new TextRun(" · indice C du 12/03/2025"),
              ],
            }),
            ...(data
              ? [
                  new Paragraph({
                    children: [
                      new ImageRun({ type: "jpg", data, transformation: { width: 480, height: 320 } }),
                    ],
                  }),
                ]
              : []),
            new Paragraph({
              children: [
                new TextRun("Les plans visés sont déposés sur "),
                new ExternalHyperlink({
                  link: "https://plans.example/tilleuls",
                  children: [new TextRun("l’espace de l’opération")],
                }),
                new TextRun("."),
              ],
            }),
            ...CHAPTERS.flatMap((chapter, index) => [
              new Paragraph({ text: `${index + 1}. ${chapter}`, heading: HeadingLevel.HEADING_1 }),
              ...Array.from({ length: 3 }, () => new Paragraph(CLAUSE)),
              ...REQUIREMENTS.map((text) => new Paragraph({ text, bullet: { level: 0 } })),
            ]),
            new Table({
              width: { size: 100, type: WidthType.PERCENTAGE },
              rows: CHECKS.map(
                (cells, row) =>
                  new TableRow({
                    tableHeader: row === 0 || undefined,
                    children: cells.map(
                      (text) =>
                        new TableCell({
                          children: [new Paragraph({ children: [new TextRun({ text, bold: row === 0 })] })],
                        }),
                    ),
                  }),
              ),
            }),
          ],
        },
      ],
    }),
  )
}
