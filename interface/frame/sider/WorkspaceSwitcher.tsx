/*
 * Lets an invited user choose the firm whose space they work in. The spaces are read once on
 * mounting, and nothing shows until they arrive, when there are none, or while the sider is
 * collapsed. A change goes to the backend first; once accepted, the stored project and rights are
 * dropped and the page reloads.
 */
import { useEffect, useState } from "react"
import { resetProjectRights } from "#interface/foundation/rights/projectRights.ts"
import { ACTIVE_PROJECT_KEY } from "#interface/foundation/state/storageKeys.ts"
import { sessionStore } from "#interface/foundation/storage/safeStorage.ts"
import { enterFirmWorkspace, readFirmWorkspaces, type FirmWorkspaces } from "./firmWorkspaces.ts"

/** The choice between the user's own firm and those that invited them; nothing for who has only one. */
export function WorkspaceSwitcher({ collapsed }: { collapsed: boolean }) {
  const [workspaces, setWorkspaces] = useState<FirmWorkspaces>()
  const [isChanging, setChanging] = useState(false)
  useEffect(() => {
    // Set on unmounting, so that an answer arriving afterwards no longer touches the state.
    let left = false
    void readFirmWorkspaces().then((read) => left || setWorkspaces(read))
    return () => void (left = true)
  }, [])

  if (collapsed || !workspaces?.espaces.length) return null
  const { espaces, cabinet } = workspaces
  // Undefined in the user's own firm, where `cabinet` is null; the select then falls back on the
  // empty value of « Mon cabinet ».
  const current = espaces.find((espace) => espace.cabinet === cabinet)

  // The empty option value is sent as null, the user's own firm. The select keeps showing
  // `current`, so a refused choice falls back by itself and only the lock has to be lifted. After
  // success the lock stays on until the reload replaces the page.
  async function enter(chosen: string) {
    setChanging(true)
    if (await enterFirmWorkspace(chosen || null)) {
      // Untold: the frame would choose another project of the firm that is left.
      sessionStore.set(ACTIVE_PROJECT_KEY, null)
      resetProjectRights()
      window.location.reload()
    } else setChanging(false)
  }

  return (
    <div className="sider-workspace">
      <label>
        <span className="frame-overline">Espace</span>
        <select
          className="frame-field"
          aria-label="Choisir l’espace de travail"
          disabled={isChanging}
          value={current?.cabinet ?? ""}
          onChange={(event) => void enter(event.target.value)}
        >
          <option value="">Mon cabinet</option>
          {espaces.map((espace) => (
            <option key={espace.cabinet} value={espace.cabinet}>
              {espace.nom} — invité ({espace.chantiers.length}{" "}
              {espace.chantiers.length > 1 ? "projets" : "projet"})
            </option>
          ))}
        </select>
      </label>
      {current && (
        <p>
          Vous travaillez dans l’espace de {current.nom} : seuls les projets et modules qu’il vous a ouverts
          apparaissent.
        </p>
      )}
    </div>
  )
}
