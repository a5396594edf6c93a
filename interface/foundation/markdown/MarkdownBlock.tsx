/*
 * Turns one parsed Markdown token into React elements. `draw` picks the element by the token's
 * type and comes back to itself through `drawAll` for nested tokens, lists and tables being laid
 * out by their own helpers. One `TextDrawing` goes down the whole walk: ordinary text is drawn by
 * its `show`, while the text of code and formulas is handed to its `pass` and drawn here.
 */
import { memo, type ReactNode } from "react"
import { TextCode } from "./code/TextCode.tsx"
import { FormulaView } from "./formulas/FormulaView.tsx"
import { MarkdownImage } from "./images/MarkdownImage.tsx"
import { MarkdownLink } from "./links/MarkdownLink.tsx"
import { decodeCharacters } from "./text/decodeCharacters.ts"
import type { MarkdownToken, Tokens } from "./text/markdownSyntax.ts"
import { plainTexts, tokenAppearPlugin, type TextDrawing } from "./text/tokenAppearPlugin.tsx"

interface MarkdownBlockProps {
  /**
   * `memo` compares it by identity: an unchanged block is skipped only if it keeps the same token
   * object.
   */
  token: MarkdownToken
  /** Where its text begins among all that is shown, with the offsets of the last updates; for a text that appears. */
  shownFrom?: number
  updates?: readonly number[]
}

/** One paragraph, list, table… of a text; drawn again only when it changed. */
export const MarkdownBlock = memo(function MarkdownBlock({ token, shownFrom, updates }: MarkdownBlockProps) {
  // Whoever gives `updates` must give `shownFrom` too; the assertion relies on it.
  return draw(token, updates ? tokenAppearPlugin(updates, shownFrom!) : plainTexts)
})

/**
 * Children are keyed by position, so a text that grows at its end lets React keep the elements
 * before it.
 */
function drawAll(tokens: readonly unknown[], texts: TextDrawing): ReactNode[] {
  return (tokens as readonly MarkdownToken[]).map((token, index) => draw(token, texts, index))
}

function draw(token: MarkdownToken, texts: TextDrawing, key?: number): ReactNode {
  // A function, because not every token has nested ones: only the cases that call it read
  // `tokens`.
  const inside = () => drawAll((token as Tokens.Paragraph).tokens, texts)
  switch (token.type) {
    case "text":
      // A text may hold inline tokens of its own, which are then drawn in place of its raw text.
      return "tokens" in token && token.tokens ? inside() : texts.show(readable(token.text))
    case "escape":
      // Not passed through `readable`: an escaped character stands for itself.
      return texts.show(token.text)
    case "paragraph":
      return <p key={key}>{inside()}</p>
    case "heading": {
      const Heading = `h${token.depth}` as "h1"
      return <Heading key={key}>{inside()}</Heading>
    }
    case "strong":
      return <strong key={key}>{inside()}</strong>
    case "em":
      return <em key={key}>{inside()}</em>
    case "del":
      return <del key={key}>{inside()}</del>
    case "blockquote":
      return <blockquote key={key}>{inside()}</blockquote>
    case "br":
      return <br key={key} />
    case "hr":
      return <hr key={key} />
    case "link":
      // An autolink's address is used as it stands, that of a written link is decoded first.
      return (
        <MarkdownLink
          key={key}
          address={token.autolink ? token.href : decodeCharacters(token.href)}
          title={token.title}
        >
          {inside()}
        </MarkdownLink>
      )
    case "image":
      return <MarkdownImage key={key} src={decodeCharacters(token.href)} alt={decodeCharacters(token.text)} />
    case "codespan":
      texts.pass(token.text)
      return <code key={key}>{token.text}</code>
    case "code":
      texts.pass(token.text)
      return (
        <TextCode key={key} className={token.lang && `language-${token.lang}`}>
          {`${token.text}\n`}
        </TextCode>
      )
    case "formula":
    case "displayFormula":
      texts.pass(token.text)
      return (
        <FormulaView
          key={key}
          text={token.text}
          isDisplay={token.type === "displayFormula"}
          isOpen={token.open}
        />
      )
    case "list":
      return drawList(token, texts, key)
    case "checkbox":
      return <input key={key} type="checkbox" checked={token.checked} disabled />
    case "table":
      return drawTable(token, texts, key)
    case "html":
      // The one way to break a line within a table.
      if (/^<br\s*\/?>$/i.test(token.raw.trim())) return <br key={key} />
      // Other HTML goes to `show` as text, not to the page as elements; a block of it gets its own
      // paragraph.
      return token.block ? <p key={key}>{texts.show(token.text)}</p> : texts.show(token.text)
    case "footnote":
      return (
        <p key={key} className="footnote">
          <sup>{token.label}</sup> {inside()}
        </p>
      )
    case "footnoteReference":
      return <sup key={key}>{token.label}</sup>
    // A type without a case draws nothing, and its nested tokens are left out with it.
    default:
      return null
  }
}

function readable(text: string): string {
  return decodeCharacters(text).replaceAll("file://", "")
}

function drawList({ ordered, start, items }: Tokens.List, texts: TextDrawing, key?: number): ReactNode {
  const List = ordered ? "ol" : "ul"
  // An empty `start` leaves the attribute out; a list that begins at 3 keeps its 3.
  return (
    <List key={key} start={start === "" ? undefined : start}>
      {items.map(({ task, tokens }, index) => (
        <li key={index} className={task ? "task" : undefined}>
          {drawAll(tokens, texts)}
        </li>
      ))}
    </List>
  )
}

function drawTable({ header, rows }: Tokens.Table, texts: TextDrawing, key?: number): ReactNode {
  // Shared by the head and the body, which differ only in the tag; a column without alignment gets
  // no `align` attribute.
  const cells = (Cell: "th" | "td", row: readonly Tokens.TableCell[]) =>
    row.map(({ align, tokens }, index) => (
      <Cell key={index} align={align ?? undefined}>
        {drawAll(tokens, texts)}
      </Cell>
    ))
  return (
    <div key={key} className="table">
      <table>
        <thead>
          <tr>{cells("th", header)}</tr>
        </thead>
        <tbody>
          {rows.map((row, index) => (
            <tr key={index}>{cells("td", row)}</tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
