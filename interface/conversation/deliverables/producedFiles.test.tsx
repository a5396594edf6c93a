// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { conversation, ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { PreviewProvider, usePreviewContext } from "#interface/foundation/preview/PreviewProvider.tsx"
import { previewTypeOf } from "./previewTypeOf.ts"
import { useAutoPreviewProducedFiles } from "./useAutoPreviewProducedFiles.ts"

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test("a file that the agent writes opens by itself, once; those that were there don't", async () => {
  let files = ["/chantier/ancien.docx"]
  const scan = vi.fn(async () => ({ files, projectId: "p" }))
  ipcBridge.workspaceOfficeWatch.scan.provider(scan)
  ipcBridge.systemSettings.getAutoPreviewOfficeFiles.provider(async () => true)
  const { result, unmount } = renderHook(
    () => {
      useAutoPreviewProducedFiles("c", "/chantier")
      return usePreviewContext()
    },
    { wrapper: PreviewProvider },
  )
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  const tellTool = (conversation_id: string) =>
    conversation.responseStream.emit({ type: "tool_group", data: [], msg_id: "t", conversation_id })
  await wait(100)

  files = [...files, "/chantier/Quantités.xlsx"]
  tellTool("autre")
  await wait(3000)
  expect(scan).toHaveBeenCalledTimes(1)
  tellTool("c")
  await wait(1000)
  tellTool("c")
  await wait(1400)
  expect(scan).toHaveBeenCalledTimes(1)
  await wait(1200)
  expect(result.current.tabs).toMatchObject([{ contentType: "excel", title: "Quantités.xlsx" }])
  tellTool("c")
  await wait(5000)
  expect(result.current.tabs).toHaveLength(1)

  files = [...files, "/chantier/tard.docx"]
  tellTool("c")
  await wait(1600)
  unmount()
  await wait(5000)
  expect(result.current.tabs).toHaveLength(1)
})

test.each([
  ["C:\\Notes.v2\\Plan.DWG", { contentType: "code", editable: true, language: "dwg" }],
  ["notes", { contentType: "code", editable: true, language: "text" }],
  ["/a/CR.PDF", { contentType: "pdf", editable: false }],
  ["note.md", { contentType: "markdown", editable: true }],
])("%s shows as %j", (path, type) => {
  expect(previewTypeOf(path)).toMatchObject(type)
})
