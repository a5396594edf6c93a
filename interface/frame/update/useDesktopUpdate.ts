import { useEffect, useRef, useState } from "react"
import type { UpdateState } from "#common/desktop/orvelDesktop.ts"
import { desktopApi } from "#interface/foundation/bridge/desktopApi.ts"
import type { UpdateGesture } from "./updateStateView.ts"

export interface DesktopUpdate {
  /** Whether there is a desktop process to update. */
  bureau: boolean
  etat: UpdateState | null
  occupe: boolean
  /** Answers what to tell the user when the gesture was refused. */
  agir(geste: UpdateGesture): Promise<string | undefined>
}

/** The state that the desktop process publishes, and what may be asked of it. */
export function useDesktopUpdate(): DesktopUpdate {
  const bridge = desktopApi()?.miseAJour
  const [etat, setEtat] = useState<UpdateState | null>(null)
  const [occupe, setOccupe] = useState(false)
  const isBusy = useRef(false)

  useEffect(() => {
    if (!bridge) return
    let isFollowing = true
    let wasTold = false
    const stop = bridge.surEtat((pushed) => {
      wasTold = true
      setEtat(pushed)
    })
    // What was pushed meanwhile is younger than this answer.
    bridge.etat().then(
      (read) => isFollowing && !wasTold && setEtat(read),
      () => {},
    )
    return () => {
      isFollowing = false
      stop()
    }
  }, [bridge])

  async function agir(geste: UpdateGesture): Promise<string | undefined> {
    if (!bridge || isBusy.current) return
    isBusy.current = true
    setOccupe(true)
    try {
      if (geste === "rechercher") {
        setEtat(await bridge.rechercher())
        return
      }
      const { ok, etat: after } = await bridge.installer()
      setEtat(after)
      return ok ? undefined : "La mise à jour n’est pas encore prête à être installée."
    } catch {
      return "La demande n’a pas abouti. Réessayez."
    } finally {
      isBusy.current = false
      setOccupe(false)
    }
  }

  return { bureau: bridge !== undefined, etat, occupe, agir }
}
