// @vitest-environment happy-dom
import { render } from "@testing-library/react"
import { expect, test } from "vitest"
import { STOPPED_ANSWER } from "#common/conversation/runEvents.ts"
import { TextMessage } from "./TextMessage.tsx"

test("an answer that comes is told little by little; once stopped, all that had come is there", () => {
  // 2520 characters, far more than can be revealed at the first render.
  const answer = "Les relevés montent à quinze centimètres. ".repeat(60)
  const draw = (content: string) => (
    <TextMessage
      message={{
        id: "a",
        msg_id: "a",
        conversation_id: "c",
        type: "text",
        position: "left",
        content: { content },
      }}
      workspace={undefined}
      isLast
    />
  )
  const { container, rerender } = render(draw(answer))
  // The markdown is drawn in a shadow root, which the container's own textContent doesn't include.
  const shown = () => container.querySelector(".markdown-shadow")!.shadowRoot!.textContent
  // Without createdAt the message counts as fresh, so typing starts from nothing.
  expect(shown()).not.toContain("quinze")
  // The stop marker at the end turns the typewriter off, so the whole text shows without any timer
  // advancing.
  rerender(draw(`${answer}\n\n${STOPPED_ANSWER}`))
  expect(shown()).toContain(STOPPED_ANSWER)
})
