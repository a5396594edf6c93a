import clsx from "clsx"
import type { ReactNode, RefObject } from "react"
import type { FileTaker } from "../attachments/attachFiles.ts"
import { UploadProgressBar } from "../attachments/UploadProgressBar.tsx"
import { useFileDrop } from "../attachments/useFileDrop.ts"
import { usePaste } from "./usePaste.ts"
import "./messageSurface.css"

interface MessageSurfaceProps {
  field: RefObject<HTMLTextAreaElement | null>
  taker: FileTaker
  /** What goes with the message, above its text. */
  above?: ReactNode
  tools: ReactNode
  actions: ReactNode
  className?: string
  /** The field. */
  children: ReactNode
}

/** The one surface that a message is made on: its files, its text, and its few controls below. */
export function MessageSurface({
  field,
  taker,
  above,
  tools,
  actions,
  className,
  children,
}: MessageSurfaceProps) {
  const { isFileDragging, dragHandlers } = useFileDrop(taker)
  usePaste(field, taker)
  return (
    <div
      className={clsx("message-surface", isFileDragging && "message-surface-dropped", className)}
      {...dragHandlers}
    >
      {above}
      <UploadProgressBar />
      {children}
      <div className="message-surface-row">
        <div>{tools}</div>
        <div>{actions}</div>
      </div>
    </div>
  )
}
