/*
 * Shows a lone file directly and puts several in a scroller, after resolving their paths against
 * the workspace.
 */
import { FilePreview } from "../attachments/FilePreview.tsx"
import { HorizontalScroller } from "./HorizontalScroller.tsx"
import { workspaceFilePath } from "./workspaceFilePath.ts"

/** The files that a message names. */
export function SentFiles({ files, workspace }: { files: readonly string[]; workspace: string | undefined }) {
  // Keyed by index, since a message may name the same path twice.
  const chips = files.map((path, index) => (
    <FilePreview key={index} path={workspaceFilePath(path, workspace)} />
  ))
  return chips.length === 1 ? chips[0] : <HorizontalScroller>{chips}</HorizontalScroller>
}
