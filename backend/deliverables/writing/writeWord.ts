/*
 * Writes a markdown text as a Word document. The text gets its title as a heading if it has none,
 * is cut into tokens by `marked`, and `blocksOf` turns these into paragraphs and tables. Lists and
 * tables have their own functions, and all of them end in `runsOf`, which makes the styled pieces
 * of text inside a paragraph. Tokens that have no case of their own are written as plain text
 * rather than dropped.
 */
import {
  AlignmentType,
  BorderStyle,
  Document,
  ExternalHyperlink,
  HeadingLevel,
  type IRunOptions,
  LevelFormat,
  Packer,
  Paragraph,
  type ParagraphChild,
  ShadingType,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from "docx"
import { lexer, type Token, type Tokens } from "marked"
import { withTitle } from "./withTitle.ts"

/**
 * The two names tie a list's paragraphs to the numbering declared in the document, so they must be
 * the same in both places.
 */
const BULLETS = "puces"
const NUMBERS = "numeros"
/**
 * Word knows nine levels of list; `listItems` keeps deeper ones on the last.
 */
const LEVELS = [0, 1, 2, 3, 4, 5, 6, 7, 8]
const INDENT_TWIPS = 400
/**
 * A twip is a twentieth of a point, so this is about 17 cm, shared out between the columns of a
 * table.
 */
const PAGE_WIDTH_TWIPS = 9_638
const LINE = { style: BorderStyle.SINGLE, size: 4, color: "BFBFBF" }
/**
 * Ordered by depth: a heading of depth 1 takes the first entry.
 */
const HEADINGS = [
  HeadingLevel.HEADING_1,
  HeadingLevel.HEADING_2,
  HeadingLevel.HEADING_3,
  HeadingLevel.HEADING_4,
  HeadingLevel.HEADING_5,
  HeadingLevel.HEADING_6,
]

/** A markdown text as a Word document. */
export async function writeWord(title: string, markdown: string): Promise<Uint8Array<ArrayBuffer>> {
  const document = new Document({
    title,
    creator: "Orvel",
    styles: {
      default: {
        document: { run: { font: "Calibri", size: 22 } },
        heading1: headingStyle(34, 0),
        heading2: headingStyle(27, 320),
        heading3: headingStyle(23, 220),
      },
    },
    numbering: {
      config: [
        { reference: BULLETS, levels: levels(LevelFormat.BULLET, () => "•") },
        { reference: NUMBERS, levels: levels(LevelFormat.DECIMAL, (level) => `%${level + 1}.`) },
      ],
    },
    sections: [{ children: blocksOf(lexer(withTitle(title, markdown))) }],
  })
  // The buffer is wrapped as bytes, the form in which files are saved.
  return new Uint8Array(await Packer.toArrayBuffer(document))
}

type Block = Paragraph | Table

/**
 * Word counts font sizes in half-points and spacing in twips: 34 is 17 pt, and 320 before a
 * heading is 16 pt.
 */
function headingStyle(size: number, before: number) {
  return { run: { size, bold: true, color: "1F3A4D" }, paragraph: { spacing: { before, after: 100 } } }
}

/**
 * The text moves in by 400 twips a level while its marker hangs 400 to the left: at level 2 the
 * text starts at 1 200 and the marker at 800. In numbered lists `%1.` stands for the current
 * number of the first level, `%2.` for that of the second.
 */
function levels(format: (typeof LevelFormat)[keyof typeof LevelFormat], text: (level: number) => string) {
  return LEVELS.map((level) => ({
    level,
    format,
    text: text(level),
    alignment: AlignmentType.START,
    style: { paragraph: { indent: { left: INDENT_TWIPS * (level + 1), hanging: INDENT_TWIPS } } },
  }))
}

/** Each ordered list counts anew: Word tells lists apart by their instance. */
let lists = 0

function blocksOf(tokens: Token[]): Block[] {
  // A token may give several blocks, such as a list, or none, such as a blank line, hence the flat
  // map.
  return tokens.flatMap((token): Block[] => {
    switch (token.type) {
      case "heading":
        return [
          new Paragraph({
            heading: HEADINGS[token.depth - 1],
            keepNext: true,
            children: runsOf(token.tokens!),
          }),
        ]
      case "paragraph":
      case "text":
        // A text token may come without inner tokens; it is then passed on as its own single
        // piece.
        return [new Paragraph({ spacing: { after: 120 }, children: runsOf(token.tokens ?? [token]) })]
      case "list":
        return listItems(token as Tokens.List, 0)
      case "table":
        // The empty paragraph keeps two tables in a row from joining into one in Word.
        return [tableOf(token as Tokens.Table), new Paragraph({})]
      case "blockquote":
        // Each block of the quote becomes one indented paragraph. `runsOf` receives the block
        // itself and goes down to its inner tokens, carrying the italics along.
        return token.tokens!.map(
          (inner) =>
            new Paragraph({ indent: { left: INDENT_TWIPS }, children: runsOf([inner], { italics: true }) }),
        )
      case "code":
        // Word does not break a line at a newline inside a run, so each line of code gets its own
        // paragraph.
        return token.text
          .split("\n")
          .map((line: string) => new Paragraph({ children: [new TextRun({ text: line, font: "Consolas" })] }))
      case "hr":
        return [new Paragraph({ border: { bottom: LINE } })]
      case "space":
      case "def":
        return []
      default:
        // A block of HTML ends here, for example, and is shown as its source text.
        return [new Paragraph({ text: token.raw })]
    }
  })
}

function listItems(list: Tokens.List, level: number): Block[] {
  // Nested lists come through here as well and take a new instance, so a numbered list under a
  // second item starts again at 1. The counter runs on from one document to the next, which does
  // no harm: the instances need only differ.
  const numbering = {
    reference: list.ordered ? NUMBERS : BULLETS,
    level: Math.min(level, LEVELS.length - 1),
    instance: ++lists,
  }
  return list.items.flatMap(({ tokens }) => {
    // An item's own text goes into one numbered paragraph, and its nested lists follow one level
    // deeper. "1. Purger" with "- au droit du seuil" below it gives a paragraph at level 0, then
    // one at level 1.
    const inner = tokens.filter(({ type }) => type === "list") as Tokens.List[]
    const own = tokens.filter(({ type }) => type !== "list")
    return [
      new Paragraph({ numbering, children: runsOf(own) }),
      ...inner.flatMap((each) => listItems(each, level + 1)),
    ]
  })
}

function tableOf({ header, rows }: Tokens.Table): Table {
  // Equal columns, rounded down so that they never exceed the page: two get 4 819 twips each,
  // three get 3 212.
  const columnWidth = Math.floor(PAGE_WIDTH_TWIPS / header.length)
  // The header row is repeated at the top of each page the table runs over, and no row is split
  // between two pages.
  const row = (cells: Tokens.TableCell[], isHeader: boolean) =>
    new TableRow({
      tableHeader: isHeader,
      cantSplit: true,
      children: cells.map(
        ({ tokens }) =>
          new TableCell({
            margins: { top: 60, bottom: 60, left: 100, right: 100 },
            shading: isHeader ? { type: ShadingType.CLEAR, fill: "EDEDED" } : undefined,
            children: [new Paragraph({ children: runsOf(tokens, { bold: isHeader }) })],
          }),
      ),
    })
  return new Table({
    width: { size: 100, type: WidthType.PERCENTAGE },
    columnWidths: header.map(() => columnWidth),
    borders: {
      top: LINE,
      bottom: LINE,
      left: LINE,
      right: LINE,
      insideHorizontal: LINE,
      insideVertical: LINE,
    },
    rows: [row(header, true), ...rows.map((cells) => row(cells, false))],
  })
}

/**
 * The style grows on the way down: in `**a *b***` the piece `b` receives bold, then italics. It is
 * copied at each step, so that a piece does not pass its style on to its neighbours.
 */
function runsOf(tokens: Token[], style: IRunOptions = {}): ParagraphChild[] {
  return tokens.flatMap((token): ParagraphChild[] => {
    switch (token.type) {
      case "strong":
        return runsOf(token.tokens!, { ...style, bold: true })
      case "em":
        return runsOf(token.tokens!, { ...style, italics: true })
      case "del":
        return runsOf(token.tokens!, { ...style, strike: true })
      case "codespan":
        return [new TextRun({ ...style, text: token.text, font: "Consolas" })]
      case "br":
        return [new TextRun({ ...style, break: 1 })]
      case "link":
        return [
          new ExternalHyperlink({
            link: token.href,
            children: runsOf(token.tokens!, { ...style, style: "Hyperlink" }),
          }),
        ]
      case "checkbox":
        // The box of a task list is written as a character: "- [x]" gives ☑ and "- [ ]" gives ☐.
        return [new TextRun({ ...style, text: token.checked ? "☑ " : "☐ " })]
      case "space":
        return []
      default:
        // Inner tokens go before the token's own text, which would still hold the markdown signs
        // and lose the bold or the links.
        if ("tokens" in token && token.tokens) return runsOf(token.tokens, style)
        return [new TextRun({ ...style, text: ("text" in token ? token.text : token.raw) as string })]
    }
  })
}
