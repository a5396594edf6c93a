/*
 * Draws the round "plus" button and its menu. One entry depends on where the page runs: with a
 * desktop folder chooser it sets the working folder, otherwise it picks files on the host and
 * hands them to the taker. The other entry opens the chooser for files of the user's device.
 */
import { Dropdown } from "antd"
import { FolderOpen, HardDrive, Paperclip, Plus } from "lucide-react"
import { useTranslation } from "react-i18next"
import { desktopApi } from "#interface/foundation/bridge/desktopApi.ts"
import { setWorkingFolders } from "#interface/foundation/conversations/workingFolders.ts"
import { showError, showSuccess } from "#interface/foundation/links/showError.ts"
import type { FileTaker } from "../attachments/attachFiles.ts"
import { chooseHostFiles } from "../attachments/chooseHostFiles.ts"
import { useFileChooser } from "../attachments/useFileChooser.tsx"
import { RoundButton } from "./RoundButton.tsx"

/** What may join a message, or be worked on. */
export function AttachMenu(taker: FileTaker) {
  const { t } = useTranslation()
  const chooser = useFileChooser(taker)
  const desktop = desktopApi()

  async function openFolder(): Promise<void> {
    try {
      const folder = await desktop?.selectFolder()
      // No folder was chosen: the present ones stay, and no message is shown.
      if (!folder) return
      // A list of one, which takes the place of the former folders.
      setWorkingFolders([folder])
      void showSuccess(t("common.fileAttach.folderSet", { folder }))
    } catch {
      void showError(t("common.fileAttach.folderFailed"))
    }
  }

  // The method is tested and not just the bridge, so a desktop bridge without a folder chooser
  // gets the host entry.
  const place = desktop?.selectFolder
    ? {
        key: "folder",
        icon: <FolderOpen size={16} strokeWidth={1.75} />,
        label: t("common.fileAttach.openFolder"),
        onClick: () => void openFolder(),
      }
    : {
        key: "host",
        icon: <HardDrive size={16} strokeWidth={1.75} />,
        label: t("common.fileAttach.hostFiles"),
        onClick: () => void chooseHostFiles().then(taker.onFilesAdded),
      }
  const files = {
    key: "files",
    icon: <Paperclip size={16} strokeWidth={1.75} />,
    label: t("common.fileAttach.myDevice"),
    onClick: chooser.open,
  }
  // The chooser's input is drawn beside the menu, so that it does not depend on the menu being
  // open.
  return (
    <>
      <Dropdown trigger={["click"]} placement="topLeft" menu={{ items: [place, files] }}>
        <RoundButton label={t("common.attach")} Icon={Plus} busy={chooser.isBusy} />
      </Dropdown>
      {chooser.input}
    </>
  )
}
