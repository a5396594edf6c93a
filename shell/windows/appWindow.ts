/*
 * Builds the function through which windows showing the interface are opened, with a shared
 * background, bridge script and navigation guards. The caller chooses the title, the sizes and the
 * route; the route is appended to the page address after `#`. The backend port travels as a page
 * argument.
 */
import type { DesktopRuntime, DesktopWindow, WindowOptions } from "#runtime/desktopRuntime.ts"
import { bridgeScript } from "../bridge/pageBridge.ts"
import type { ProjectFolders } from "../project-folders/index.ts"
import { creerGardes } from "./navigationGuards.ts"

/** The theme's navy: no white flash before the first paint. */
export const BACKGROUND_COLOUR = "#0b1326"

export interface AppWindowSurroundings {
  runtime: DesktopRuntime
  /** The interface, without a route. */
  pageAddress: string
  /**
   * A function, because the port is read at each opening rather than when the opener is created.
   */
  backendPort(): number
  previews: Pick<ProjectFolders, "estUrlApercuActive" | "signalerRefusDeCadre">
}

type AppWindow = Pick<WindowOptions, "title" | "width" | "height" | "minimumWidth" | "minimumHeight"> & {
  /** The interface page's route. */
  hash: string
}

export type AppWindowOpener = (window: AppWindow) => Promise<DesktopWindow>

/** Opens the windows that show the interface: all carry the same bridge, hence the same locks. */
export function createAppWindowOpener(surroundings: AppWindowSurroundings): AppWindowOpener {
  const { runtime, pageAddress, backendPort, previews } = surroundings

  return async ({ hash, ...appearance }) => {
    const address = `${pageAddress}#${hash}`
    // The guards are handed over before `openWindow` has answered, so they read this variable
    // later, through a closure.
    let window: DesktopWindow | null = null
    window = await runtime.openWindow({
      ...appearance,
      backgroundColour: BACKGROUND_COLOUR,
      address,
      bridgeScript,
      pageArguments: [argumentDuPort(backendPort())],
      navigation: creerGardes({
        // Until the window exists, the address being opened stands in for the current one, so a
        // first navigation to it passes as a reload rather than being refused.
        urlCourante: () => (window ? window.address() : address),
        // Nobody awaits this promise: without the catch, a failed opening would be an unhandled
        // rejection.
        ouvrirExterne: (outside) => void runtime.system.openExternal(outside).catch(reportOpening),
        estUrlApercuActive: previews.estUrlApercuActive,
        signalerRefus: previews.signalerRefusDeCadre,
      }),
    })
    return window
  }
}

function argumentDuPort(port: number): string {
  return `--orvel-backend-port=${port}`
}

function reportOpening(error: unknown): void {
  console.error("[main] adresse non ouverte dans le navigateur :", error)
}
