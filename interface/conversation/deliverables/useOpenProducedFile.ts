import { useCallback } from "react"
import { lastSegment } from "#interface/foundation/files/filePaths.ts"
import { usePreviewContext } from "#interface/foundation/preview/PreviewProvider.tsx"
import { previewTypeOf } from "./previewTypeOf.ts"

/** Opens a document that the agent produced in the panel beside the chat, unless it is open there already. */
export function useOpenProducedFile(): (file: {
  filePath: string
  projectId: string
  workspace?: string
}) => void {
  const { findPreviewTab, openPreview } = usePreviewContext()
  return useCallback(
    ({ filePath, projectId, workspace }) => {
      const { contentType } = previewTypeOf(filePath)
      const fileName = lastSegment(filePath)
      if (findPreviewTab(contentType, "", { filePath, fileName, projectId })) return
      openPreview("", contentType, {
        filePath,
        fileName,
        title: fileName,
        projectId,
        ...(workspace && { workspace }),
        editable: false,
      })
    },
    [findPreviewTab, openPreview],
  )
}
