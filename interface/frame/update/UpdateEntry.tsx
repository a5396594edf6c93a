/*
 * Shows the state of the update as a button in the sider and opens the dialog that tells more. The
 * desktop state from `useDesktopUpdate` is turned into one view, shared by the button and the
 * dialog so that both tell the same thing. Whether the dialog is open and the last refusal are
 * kept here.
 */
import clsx from "clsx"
import { Download } from "lucide-react"
import { useEffect, useState } from "react"
import { deploymentSettings } from "#interface/foundation/access/deploymentSettings.ts"
import { onWindowEvent } from "#interface/foundation/state/windowEvents.ts"
import { UpdateDialog } from "./UpdateDialog.tsx"
import { updateStateView, type UpdateGesture } from "./updateStateView.ts"
import { useDesktopUpdate } from "./useDesktopUpdate.ts"

/** Where the update of the application stands, in the sider; the rest is told in its window. */
export function UpdateEntry({ collapsed }: { collapsed: boolean }) {
  // Held here rather than in the dialog, so the entry keeps following the update while the dialog
  // is closed.
  const { bureau, etat, occupe, agir } = useDesktopUpdate()
  const [isOpen, setOpen] = useState(false)
  const [refusal, setRefusal] = useState<string>()
  // The fallback is worded to fit after « depuis » in the sentences of updateStateView.
  const site = deploymentSettings.downloadUrl || "son site de téléchargement"
  const view = updateStateView(etat, bureau, site)

  // Lets code elsewhere open the dialog by a window event, without a reference to this component;
  // what `onWindowEvent` returns serves as the effect's clean-up.
  useEffect(() => onWindowEvent("orvel-open-update-modal", () => setOpen(true)), [])

  return (
    <>
      <button
        type="button"
        className={clsx("nav-entry sider-footer-action sider-footer-maj", view.accent && "nav-entry-accent")}
        aria-label={view.entree}
        title={collapsed ? undefined : view.entree}
        data-bulle={collapsed ? view.entree : undefined}
        data-testid="maj-entree"
        onClick={() => {
          // The refusal outlives the closed dialog, so it is wiped here or an old message would
          // greet the user on reopening.
          setRefusal(undefined)
          setOpen(true)
        }}
      >
        <Download aria-hidden size={18} strokeWidth={1.75} />
        {!collapsed && <span className="nav-entry-label">{view.entree}</span>}
        {view.accent && <span className="nav-entry-dot" data-testid="maj-pastille" />}
      </button>
      {isOpen && (
        <UpdateDialog
          view={view}
          refusal={refusal}
          isBusy={occupe}
          act={async (geste: UpdateGesture) => setRefusal(await agir(geste))}
          close={() => setOpen(false)}
        />
      )}
    </>
  )
}
