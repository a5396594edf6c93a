import { HorizontalScroller } from "../answers/HorizontalScroller.tsx"
import { FilePreview } from "./FilePreview.tsx"

interface AttachedFilesProps {
  paths: readonly string[]
  onChange(paths: string[]): void
}

/** The files that go with a message, on one line; nothing when there are none. */
export function AttachedFiles({ paths, onChange }: AttachedFilesProps) {
  if (paths.length === 0) return null
  return (
    <HorizontalScroller>
      {paths.map((path) => (
        <FilePreview
          key={path}
          path={path}
          onRemove={() => onChange(paths.filter((other) => other !== path))}
        />
      ))}
    </HorizontalScroller>
  )
}
