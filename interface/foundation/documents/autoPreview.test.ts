// @vitest-environment happy-dom
import { act, renderHook, waitFor } from "@testing-library/react"
import { mutate } from "swr"
import { expect, test } from "vitest"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { AUTO_PREVIEW_OFFICE_FILES_KEY, useAutoPreviewOfficeFilesEnabled } from "./autoPreview.ts"

test("the choice of the user is read once, then follows the settings", async () => {
  // The fake provider must be in place before the hook is rendered, since the hook asks for the
  // setting then.
  ipcBridge.systemSettings.getAutoPreviewOfficeFiles.provider(() => false)
  const { result } = renderHook(useAutoPreviewOfficeFilesEnabled)
  // Before the answer arrives, the default of true applies.
  expect(result.current).toBe(true)
  await waitFor(() => expect(result.current).toBe(false))
  // With `revalidate: false` the new value goes into the cache without asking the provider, which
  // would still answer false.
  await act(() => mutate(AUTO_PREVIEW_OFFICE_FILES_KEY, true, { revalidate: false }))
  expect(result.current).toBe(true)
})
