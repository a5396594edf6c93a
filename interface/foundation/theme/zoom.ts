import { desktopApi } from "../bridge/desktopApi.ts"

/** The zoom of the page in force, after applying `factor` when one is given. Always 1 in a browser. */
export function readZoom(factor?: number): number {
  try {
    const zoom = desktopApi()?.zoom
    const inForce = Number.isFinite(factor) ? zoom?.regler(factor!) : zoom?.lire()
    return typeof inForce === "number" && Number.isFinite(inForce) && inForce > 0 ? inForce : 1
  } catch {
    return 1
  }
}
