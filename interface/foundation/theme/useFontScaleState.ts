/*
 * Keeps a displayed text scale in step with the zoom of the desktop window. It is read on mount
 * and on every resize; a change goes to the window, and the factor it reports back has the last
 * word.
 */
import { useCallback, useEffect, useState } from "react"
import { ipcBridge } from "../bridge/ipcBridge.ts"

const SMALLEST = 0.8
const LARGEST = 1.3

/**
 * Limits to 0.8 to 1.3, so 2 gives 1.3; NaN and infinities give 1.
 */
export function clampFontScale(scale: number): number {
  return Number.isFinite(scale) ? Math.min(LARGEST, Math.max(SMALLEST, scale)) : 1
}

/** The scale of the texts, which is the zoom of the desktop window. */
export function useFontScaleState(): [number, (scale: number) => Promise<void>] {
  const [fontScale, show] = useState(1)

  const follow = useCallback(
    () =>
      ipcBridge.application.getZoomFactor.invoke().then(
        (factor) => typeof factor === "number" && show(clampFontScale(factor)),
        (error) => console.error("Failed to fetch zoom factor:", error),
      ),
    [],
  )

  useEffect(() => {
    void follow()
    // The keyboard also zooms the window, which only its size tells.
    window.addEventListener("resize", follow)
    return () => window.removeEventListener("resize", follow)
  }, [follow])

  const setFontScale = useCallback(
    async (scale: number) => {
      const asked = clampFontScale(scale)
      // Shown before the window answers, so the control responds at once.
      show(asked)
      try {
        const inForce = await ipcBridge.application.setZoomFactor.invoke({ factor: asked })
        if (typeof inForce === "number") show(clampFontScale(inForce))
      } catch (error) {
        console.error("Failed to set zoom factor:", error)
        // The value shown above may not be in force, so the real one is read again.
        await follow()
      }
    },
    [follow],
  )

  return [fontScale, setFontScale]
}
