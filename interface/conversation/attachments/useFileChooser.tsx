import { useRef, useState, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { attachFiles, type FileTaker } from "./attachFiles.ts"

interface FileChooser {
  open(): void
  /** The chosen files are being attached. */
  isBusy: boolean
  /** Drawn anywhere, and never seen. */
  input: ReactNode
}

/** The system's own choice of files. */
export function useFileChooser(taker: FileTaker): FileChooser {
  const { t } = useTranslation()
  const input = useRef<HTMLInputElement>(null)
  const [isBusy, setBusy] = useState(false)

  async function take(chosen: HTMLInputElement): Promise<void> {
    const files = [...(chosen.files ?? [])]
    // So that the same file may be chosen again.
    chosen.value = ""
    setBusy(true)
    await attachFiles(files, taker, t("common.fileAttach.failed"))
    setBusy(false)
  }

  return {
    open: () => input.current?.click(),
    isBusy,
    input: <input ref={input} type="file" multiple hidden onChange={({ target }) => void take(target)} />,
  }
}
