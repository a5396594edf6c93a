// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react"
import { afterEach, expect, test } from "vitest"
import { ContextUsageRing } from "./ContextUsageRing.tsx"

afterEach(cleanup)

// The first row uses the default limit of 1,048,576: 734,003 is 69.99998% of it, which reads 70.0%
// but stays below the warning, as the colour follows the unrounded figure.
test.each([
  [734_003, undefined, "70.0% · 734.0K / 1M", "used"],
  [150_000, 200_000, "75.0% · 150.0K / 200K", "warning"],
  [950_000, 1_000_000, "95.0% · 950.0K / 1M", "danger"],
  [900, 1_500_000, "0.1% · 900 / 1.5M", "used"],
])("%i tokens of %s read %s", (totalTokens, contextLimit, text, colour) => {
  render(<ContextUsageRing tokenUsage={{ totalTokens }} contextLimit={contextLimit} />)
  const ring = screen.getByRole("img")
  expect(ring.getAttribute("aria-label")).toContain(text)
  expect(ring.querySelector(`.${colour}`)).not.toBeNull()
})
