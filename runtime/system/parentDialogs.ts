import type { DesktopWindow, NativeDialogs } from "../desktopRuntime.ts"

/** Our dialogs are windows of other programs: meanwhile `hold` keeps the window that asked from taking any gesture. */
export function holdParents(
  dialogs: NativeDialogs,
  hold: (parent: DesktopWindow, isHeld: boolean) => void,
): NativeDialogs {
  async function during<Answer>(
    parent: DesktopWindow | undefined,
    dialog: () => Promise<Answer>,
  ): Promise<Answer> {
    if (!parent) return dialog()
    hold(parent, true)
    try {
      return await dialog()
    } finally {
      hold(parent, false)
    }
  }
  return {
    saveFile: (options) => during(options.parent, () => dialogs.saveFile(options)),
    selectFolder: (options) => during(options.parent, () => dialogs.selectFolder(options)),
    errorBox: dialogs.errorBox,
    messageBox: (options) => during(options.parent, () => dialogs.messageBox(options)),
  }
}
