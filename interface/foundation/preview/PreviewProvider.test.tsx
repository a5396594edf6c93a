// @vitest-environment happy-dom
import { act, cleanup, renderHook } from "@testing-library/react"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { clearLocalConversationState } from "../storage/clearLocalConversationState.ts"
import { PreviewProvider, usePreviewContext } from "./PreviewProvider.tsx"

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  // One test installs a desktop bridge on the window; left there, it would change what saving does
  // in the others.
  delete window.orvelDesktop
})

/**
 * Each call mounts a provider with a store of its own, while `localStorage` is common to all, so
 * two calls behave like two windows.
 */
const show = () => renderHook(usePreviewContext, { wrapper: PreviewProvider }).result
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds))
const file = { filePath: "/a/cr.md", fileName: "cr.md", workspace: "/a" }

function agentWrites(content: string, operation = "write") {
  act(() => ipcBridge.fileStream.contentUpdate.emit({ filePath: file.filePath, content, operation }))
}

test("what was typed survives a reload, and the next writing of the file by the agent", () => {
  const before = show()
  act(() => before.current.openPreview("original", "markdown", file))
  // Nothing has advanced the clock past the 150 ms save delay, so only the pagehide listener can
  // have stored this text.
  act(() => before.current.updateContent("original relu"))
  // The window closes before the delayed save.
  window.dispatchEvent(new Event("pagehide"))
  cleanup()

  const after = show()
  // Storage gives back the tabs and the active id but not the open state, so the panel starts
  // closed.
  expect(after.current.isOpen).toBe(false)
  agentWrites("récrit")
  // The agent's text is due after 500 ms, but a tab with unsaved typing doesn't follow its file.
  pass(500)
  expect(after.current.tabs).toMatchObject([
    { content: "original relu", originalContent: "original", isDirty: true },
  ])
})

test("a window that closes leaves what another one wrote", () => {
  const planning = show()
  const main = show()
  act(() => main.current.openPreview("rédigé", "markdown", file))
  pass(150)
  // The first provider still holds its empty list. As its tabs never changed, pagehide must not
  // make it write that list over the other's tab.
  expect(planning.current.tabs).toEqual([])
  window.dispatchEvent(new Event("pagehide"))
  cleanup()
  expect(show().current.tabs).toMatchObject([{ content: "rédigé" }])
})

test("a clean tab follows its file once it rests, and goes with it", () => {
  const preview = show()
  act(() => preview.current.openPreview("1", "markdown", file))
  for (const piece of ["1 2", "1 2 3"]) agentWrites(piece)
  // Each piece restarts the 500 ms rest, so "1 2" never appears and "1 2 3" arrives exactly at the
  // 500th millisecond.
  pass(499)
  expect(preview.current.activeTab!.content).toBe("1")
  pass(1)
  expect(preview.current.activeTab).toMatchObject({ content: "1 2 3", isDirty: false })
  agentWrites("1 2 3 4")
  // Deleting cancels the pending "1 2 3 4" and closes the tab at once; the wait that follows shows
  // that nothing late reopens it.
  agentWrites("", "delete")
  pass(500)
  expect(preview.current).toMatchObject({ isOpen: false, tabs: [], activeTabId: null })
})

test("only texts of a reasonable size are kept for the next visit", () => {
  const before = show()
  // One character over the limit of 80,000, while the image below is refused for its type,
  // whatever its length.
  act(() => before.current.openPreview("x".repeat(80_001), "markdown", { title: "long" }))
  act(() => before.current.openPreview("data:", "image", { title: "photo" }))
  act(() => before.current.openPreview("court", "code", { title: "court" }))
  pass(150)
  cleanup()
  expect(show().current.tabs.map(({ title }) => title)).toEqual(["court"])
})

test("saving keeps as unsaved what was typed while the place was chosen", async () => {
  const saveFile = vi.fn(async () => {
    // Typing here happens while `saveContent` awaits the place, after it has taken its copy of the
    // tab.
    preview.current.updateContent("deux, trois")
    return "/b/cr.md"
  })
  const preview = show()
  act(() => preview.current.openPreview("un", "markdown", file))
  // Without the desktop bridge the save rejects, and `saveContent` lets the error reach its
  // caller.
  await expect(preview.current.saveContent()).rejects.toThrow("indisponible sur ce poste")
  window.orvelDesktop = { saveFile } as unknown as typeof window.orvelDesktop
  act(() => preview.current.updateContent("deux"))
  await act(async () => expect(await preview.current.saveContent()).toBe("enregistre"))
  expect(saveFile).toHaveBeenCalledWith(
    expect.objectContaining({ fileName: "cr.md", base64Data: btoa("deux") }),
  )
  // The saved "deux" becomes the original, while "deux, trois" stays as the content, so the tab is
  // still dirty.
  expect(preview.current.activeTab).toMatchObject({ originalContent: "deux", isDirty: true })
})

test("the next user finds nothing of the one who signed out", () => {
  const preview = show()
  act(() => preview.current.openPreview("privé", "markdown", file))
  pass(150)
  act(clearLocalConversationState)
  // Clearing has replaced the tabs in the store with an empty list, so the save forced here writes
  // that list and not the private text.
  window.dispatchEvent(new Event("pagehide"))
  expect(preview.current.tabs).toEqual([])
  expect(JSON.stringify({ ...localStorage })).not.toContain("privé")
})
