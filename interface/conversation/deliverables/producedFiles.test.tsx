// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import type { OrvelDesktop } from "#common/desktop/orvelDesktop.ts"
import { conversation, ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { saveLocalConversations } from "#interface/foundation/conversations/localConversations.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"
import { PreviewProvider, usePreviewContext } from "#interface/foundation/preview/PreviewProvider.tsx"
import { previewTypeOf } from "./previewTypeOf.ts"
import { useAutoPreviewProducedFiles } from "./useAutoPreviewProducedFiles.ts"

beforeEach(() => {
  vi.useFakeTimers()
  // An empty object is enough: the hook only asks whether a bridge exists, and the scan itself is
  // provided by the test.
  window.orvelDesktop = {} as OrvelDesktop
  const known = newLocalConversation("c", "Relevés", 0)
  // The hook gives up before scanning when the conversation has no project.
  saveLocalConversations({ c: { ...known, extra: { ...known.extra, orvelProjectId: "p" } } })
})
afterEach(() => void vi.useRealTimers())

test("a file that the agent writes opens by itself, once; those that were there don't", async () => {
  let files = ["/chantier/ancien.docx"]
  const scan = vi.fn(async () => ({ files, projectId: "p" }))
  // The project's folders are not open yet.
  scan.mockRejectedValueOnce(new Error("Aucun dossier"))
  vi.spyOn(console, "error").mockImplementation(() => {})
  ipcBridge.workspaceOfficeWatch.scan.provider(scan)
  ipcBridge.systemSettings.getAutoPreviewOfficeFiles.provider(async () => true)
  const { result, unmount } = renderHook(
    () => {
      useAutoPreviewProducedFiles("c", "/chantier")
      return usePreviewContext()
    },
    { wrapper: PreviewProvider },
  )
  // Moves the fake clock and lets promises settle between timers, inside act so that React applies
  // the updates.
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  const tellTool = (conversation_id: string) =>
    conversation.responseStream.emit({ type: "tool_group", data: [], msg_id: "t", conversation_id })
  await wait(100)
  // The scan at mounting failed, so nothing is known yet. This event brings a second scan after
  // 1500 ms, which takes ancien.docx as already there and opens nothing.
  tellTool("c")
  await wait(3000)
  expect(result.current.tabs).toEqual([])

  files = [...files, "/chantier/Quantités.xlsx"]
  // Another conversation's event plans no scan: the count stays at the failed one and the first
  // that succeeded.
  tellTool("autre")
  await wait(3000)
  expect(scan).toHaveBeenCalledTimes(2)
  tellTool("c")
  await wait(1000)
  // Restarts the 1500 ms rest: 1400 ms later there is still no scan, though 2400 ms have passed
  // since the first event. The next 1200 ms cover the scan at 1500 and the opening at 2500.
  tellTool("c")
  await wait(1400)
  expect(scan).toHaveBeenCalledTimes(2)
  await wait(1200)
  expect(result.current.tabs).toMatchObject([{ contentType: "excel", title: "Quantités.xlsx" }])
  // The file is known by now, so a further scan doesn't open it again.
  tellTool("c")
  await wait(5000)
  expect(result.current.tabs).toHaveLength(1)

  files = [...files, "/chantier/tard.docx"]
  tellTool("c")
  // Stops between the scan at 1500 ms and the opening due at 2500 ms, so that unmounting has a
  // pending timer to cancel.
  await wait(1600)
  unmount()
  await wait(5000)
  expect(result.current.tabs).toHaveLength(1)
})

// The dot in the folder name must not count as an extension, and capitals make no difference.
test.each([
  ["C:\\Notes.v2\\Plan.DWG", { contentType: "code", editable: true, language: "dwg" }],
  ["notes", { contentType: "code", editable: true, language: "text" }],
  ["/a/CR.PDF", { contentType: "pdf", editable: false }],
  ["note.md", { contentType: "markdown", editable: true }],
])("%s shows as %j", (path, type) => {
  expect(previewTypeOf(path)).toMatchObject(type)
})
