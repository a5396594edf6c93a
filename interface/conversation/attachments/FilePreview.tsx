/*
 * Draws the chip of one file, used both for attachments being prepared and for files of a sent
 * message. The path decides the form: images get a thumbnail, others a card with icon, name, type
 * and size. Picture and size come from the attachment details kept for that path, and either may
 * be absent.
 */
import { Image } from "antd"
import { File, FileImage, FileSpreadsheet, FileText, X, type LucideIcon } from "lucide-react"
import { lastSegment } from "#interface/foundation/files/filePaths.ts"
import { attachmentDetailsOf } from "./attachmentDetails.ts"
import { formatChipSize } from "./chipSize.ts"
import { fileExtensionOf, isImagePath } from "./fileTypes.ts"
import "./attachments.css"

interface FilePreviewProps {
  path: string
  /** Absent where the file only shows. */
  onRemove?: () => void
}

/** One attached file: its picture, or its name and size. */
export function FilePreview({ path, onRemove }: FilePreviewProps) {
  const name = lastSegment(path)
  return (
    <div className="file-chip" title={name}>
      {isImagePath(path) ? <Thumbnail path={path} name={name} /> : <FileCard path={path} name={name} />}
      {onRemove && (
        <button
          type="button"
          className="file-chip-remove"
          aria-label={`Retirer ${name}`}
          onClick={(event) => {
            // Keeps the click on the cross from also reaching handlers of the elements around the
            // chip.
            event.stopPropagation()
            onRemove()
          }}
        >
          <X aria-hidden size={12} strokeWidth={2.5} />
        </button>
      )}
    </div>
  )
}

function Thumbnail({ path, name }: { path: string; name: string }) {
  // Without a known picture, an icon keeps the place and carries the file name for screen readers.
  const image = attachmentDetailsOf(path)?.image
  if (image) return <Image src={image} alt={name} width={60} height={60} />
  return (
    <span className="file-chip-blank" role="img" aria-label={name}>
      <FileImage aria-hidden size={20} strokeWidth={1.5} />
    </span>
  )
}

/**
 * Keys are lower case and include the dot; an extension not listed gets the plain file icon.
 */
const ICONS: Readonly<Record<string, LucideIcon>> = {
  ".xlsx": FileSpreadsheet,
  ".xls": FileSpreadsheet,
  ".ods": FileSpreadsheet,
  ".csv": FileSpreadsheet,
  ".pdf": FileText,
  ".doc": FileText,
  ".docx": FileText,
  ".odt": FileText,
  ".txt": FileText,
  ".md": FileText,
}

function FileCard({ path, name }: { path: string; name: string }) {
  const extension = fileExtensionOf(name)
  // Drops the dot: ".pdf" gives "PDF".
  const label = extension.slice(1).toUpperCase()
  // Undefined means unknown, and then only the label shows. A size of 0 is still formatted, and an
  // empty label is left out so that no stray colon precedes the size.
  const size = attachmentDetailsOf(path)?.taille
  const Icon = ICONS[extension] ?? File
  return (
    <span className="file-chip-card">
      <Icon aria-hidden size={20} strokeWidth={1.5} />
      <span>
        <strong>{name}</strong>
        <small>{size === undefined ? label : [label, formatChipSize(size)].filter(Boolean).join(": ")}</small>
      </span>
    </span>
  )
}
