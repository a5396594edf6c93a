// @vitest-environment happy-dom
import { cleanup, render } from "@testing-library/react"
import { afterEach, expect, test } from "vitest"
import { MarkdownView } from "./MarkdownView.tsx"

// Each test draws into the same document, so what one leaves there is taken down before the next.
afterEach(cleanup)

/**
 * The text is drawn inside a shadow root, which a query on the container doesn't enter: the host
 * is found first, then the body within its root.
 */
function draw(text: string): HTMLElement {
  const { container } = render(<MarkdownView>{text}</MarkdownView>)
  return container.querySelector(".markdown-shadow")!.shadowRoot!.querySelector(".markdown-shadow-body")!
}

// Three lines stay whole and a fourth brings the foot. The JSON is one line as written but six
// once indented, so it folds too. `foot` is undefined where no foot is drawn.
test.each([
  ["`mot`", { boxes: 0, foot: undefined }],
  ["```\nune ligne\n```", { boxes: 1, foot: undefined }],
  ["```\n1\n2\n3\n```", { boxes: 1, foot: undefined }],
  ["```\n1\n2\n3\n4\n```", { boxes: 1, foot: "common.viewMoreLines" }],
  ['```json\n{"a":1,"b":[2]}\n```', { boxes: 1, foot: "common.viewMoreLines" }],
  ["```latex\n\\documentclass{article}\n```", { boxes: 1, foot: undefined }],
])("%j has the controls of its length", (text, { boxes, foot }) => {
  const body = draw(text)
  expect(body.querySelectorAll(".code-box")).toHaveLength(boxes)
  expect(body.querySelector(".code-box-foot")?.textContent).toBe(foot)
})

test("words that come fade in once, each in an element of its own", () => {
  const { container, rerender } = render(<MarkdownView animateAppendFrom={0}>{"Le **voi"}</MarkdownView>)
  const fading = () => [
    ...container.querySelector(".markdown-shadow")!.shadowRoot!.querySelectorAll(".llm-token-appear"),
  ]
  const first = fading()
  // Six is the length of "Le voi", the words already shown, without the asterisks. The rest of the
  // word, "le", therefore gets an element of its own beside "voi".
  rerender(<MarkdownView animateAppendFrom={6}>{"Le **voile** V12"}</MarkdownView>)
  expect(fading().map(({ textContent }) => textContent)).toEqual(["Le", " ", "voi", "le", " ", "V12"])
  expect(fading().slice(0, 2)).toEqual(first.slice(0, 2))
})
