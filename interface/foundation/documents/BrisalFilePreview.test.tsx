// @vitest-environment happy-dom
import { act, render, screen } from "@testing-library/react"
import { expect, test, vi } from "vitest"
import { BrisalFilePreview } from "./BrisalFilePreview.tsx"

/** A text file that the disk hands over when the test says so. */
function heldFile() {
  // The fake has only `size` and a `slice` whose bytes stay pending until `arrive` resolves them;
  // `act` lets React apply the updates that follow.
  const { promise, resolve } = Promise.withResolvers<ArrayBuffer>()
  const blob = { size: 10, slice: () => ({ arrayBuffer: () => promise }) } as unknown as Blob
  return { blob, arrive: (bytes: string) => act(async () => resolve(await new Blob([bytes]).arrayBuffer())) }
}

test("only the document asked last is shown, whatever comes late", async () => {
  const [first, second] = [heldFile(), heldFile()]
  const { rerender } = render(<BrisalFilePreview blob={first.blob} fileName="a.txt" />)
  rerender(<BrisalFilePreview blob={second.blob} fileName="b.txt" />)
  // The second file answers before the first, whose reading was dropped when the props changed.
  // Its late text must not replace "deuxième".
  await second.arrive("deuxième")
  await first.arrive("premier")
  expect(screen.getByText("deuxième")).toBeDefined()
  // This file never arrives, so the waiting message must take the place of the previous document's
  // text.
  rerender(<BrisalFilePreview blob={heldFile().blob} fileName="c.txt" />)
  expect(screen.getByRole("status").textContent).toBe("Préparation de l'aperçu…")
  // The rerenders share a single style element instead of adding one each.
  expect(document.querySelectorAll("style[data-bfp-style]")).toHaveLength(1)
})

test("a long text is cut; what is no text says so", async () => {
  // The failed reading below logs a warning, silenced here.
  vi.spyOn(console, "warn").mockImplementation(() => {})
  const { container, rerender } = render(
    <BrisalFilePreview blob={new Blob(["é".repeat(300_000)])} fileName="journal.log" />,
  )
  // 300,000 letters go in and 200,000 are shown. The count is in characters, since "é" takes two
  // bytes in UTF-8. Reading is asynchronous, hence the wait.
  await vi.waitFor(() => expect(container.querySelector("pre")!.textContent).toHaveLength(200_000))
  rerender(<BrisalFilePreview blob={new Blob(["AC1032\0\0"])} fileName="plan.dwg" />)
  expect((await screen.findByRole("alert")).textContent).toMatch(/^Aperçu impossible pour ce document/)
})
