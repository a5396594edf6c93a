/*
 * Lets the user walk through the serving host's folders and pick one file or one folder. Opening a
 * folder and choosing an entry are separate acts: the first asks for a new listing, the second
 * only marks a path, which is handed over on confirmation. The mode decides which entries can be
 * chosen and is passed on to the listing request.
 */
import clsx from "clsx"
import { CornerLeftUp, File, Folder, LoaderCircle } from "lucide-react"
import { useRef, useState } from "react"
import { useTranslation } from "react-i18next"
import { useReading } from "#interface/foundation/loading/useReading.ts"
import { browseDirectory } from "./directoryListing.ts"
import { FrameDialog } from "./FrameDialog.tsx"
import "./directoryBrowser.css"

interface DirectoryBrowserModalProps {
  /** Picks a file in place of a folder. */
  isFileMode?: boolean
  /**
   * Receives an array holding the one chosen path.
   */
  onConfirm(paths: string[]): void
  onCancel(): void
}

/** The folders of the computer that serves the application, which the browser's own picker cannot show. */
export function DirectoryBrowserModal(props: DirectoryBrowserModalProps) {
  const { isFileMode = false, onConfirm, onCancel } = props
  const { t } = useTranslation()
  const { listing, error, isReading, browse } = useDirectory(isFileMode)
  // Kept while browsing on, so a path chosen in one folder can still be confirmed from another;
  // the note under the list shows it.
  const [chosen, setChosen] = useState("")
  const title = isFileMode
    ? `📄 ${t("fileSelection.selectFile", "Sélectionner un fichier")}`
    : `📁 ${t("fileSelection.selectDirectory", "Sélectionner un dossier")}`
  // Shown when nothing is chosen and the listing has no path to show, as at the root, whose path
  // is empty.
  const invitation = isFileMode
    ? t("fileSelection.pleaseSelectFile", "Veuillez sélectionner un fichier")
    : t("fileSelection.pleaseSelectDirectory", "Veuillez sélectionner un dossier")

  return (
    <FrameDialog titre={title} close={onCancel}>
      <div className="directory" aria-busy={isReading}>
        {/* Another folder begins at its top. */}
        <ul key={listing?.path}>
          {listing?.canGoUp && (
            <li>
              <button type="button" onClick={() => browse(listing.parentPath ?? "")}>
                <CornerLeftUp aria-hidden size={16} strokeWidth={1.75} /> ..
              </button>
            </li>
          )}
          {error && (
            <li role="alert" className="directory-error">
              {error}{" "}
              <button type="button" className="frame-button" onClick={() => browse(listing?.path ?? "")}>
                {t("common.retry", "Réessayer")}
              </button>
            </li>
          )}
          {listing?.items.map((item) => {
            // Folders open on a click in both modes. Files cannot be opened; in file mode they get
            // the button that selects them, which folders get in the other mode.
            const Icon = item.isDirectory ? Folder : File
            return (
              <li key={item.path} className={clsx(item.path === chosen && "directory-chosen")}>
                <button type="button" disabled={!item.isDirectory} onClick={() => browse(item.path)}>
                  <Icon aria-hidden size={16} strokeWidth={1.75} /> {item.name}
                </button>
                {item.isFile === isFileMode && (
                  <button type="button" className="frame-button" onClick={() => setChosen(item.path)}>
                    {t("common.select", "Sélectionner")}
                  </button>
                )}
              </li>
            )
          })}
        </ul>
        {isReading && <LoaderCircle aria-hidden className="frame-turning" size={24} />}
      </div>
      <p className="frame-dialog-note">{chosen || listing?.path || invitation}</p>
      <div className="frame-dialog-actions">
        <button type="button" className="frame-button" onClick={onCancel}>
          {t("common.cancel", "Annuler")}
        </button>
        <button
          type="button"
          className="frame-button frame-button-primary"
          disabled={!chosen}
          onClick={() => onConfirm([chosen])}
        >
          {t("common.confirm", "Confirmer")}
        </button>
      </div>
    </FrameDialog>
  )
}

/**
 * Holds the folder asked for and its reading. Nothing but browse changes the folder, and the
 * listing keeps the path it was read for.
 */
function useDirectory(isFileMode: boolean) {
  // A ref rather than state, because reload runs right after the change and must read the new path
  // without waiting for a render. Empty asks for the root.
  const asked = useRef("")
  // One reading for all folders: the one on screen stays until the next has come, or when it cannot.
  const { data, error, isReading, reload } = useReading("dossier", () =>
    browseDirectory(asked.current, isFileMode),
  )
  // An earlier error is hidden while a new reading is under way.
  return {
    listing: data,
    error: error instanceof Error && !isReading ? error.message : "",
    isReading,
    browse(path: string) {
      // Must come before reload, which reads it.
      asked.current = path
      void reload()
    },
  }
}
