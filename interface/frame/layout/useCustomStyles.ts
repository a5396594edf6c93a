/*
 * Applies the user's CSS to the document and repairs what is stored. `load` reads the settings,
 * lets `decideCustomCss` judge them, writes a fallback or a healed text back where needed, then
 * sets the state and announces the text with a window event. The listener to that event notes text
 * and time in `announced`, which later loads consult. A layout effect turns the state into a style
 * element kept last in the head.
 */
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react"
import { useLocation } from "react-router"
import { ConfigStorage } from "#interface/foundation/access/configStorage.ts"
import { dispatchWindowEvent, onWindowEvent } from "#interface/foundation/state/windowEvents.ts"
import {
  decideCustomCss,
  DEFAULT_THEME_ID,
  prepareCustomCss,
  resolveThemeCss,
  type Theme,
} from "#interface/foundation/theme/customStyles.ts"
import { keepLastInHead } from "./keepLastInHead.ts"

const STYLE_ID = "user-defined-custom-css"

async function readStyleSettings() {
  const [savedCss, activeThemeId, savedThemes] = await Promise.all([
    ConfigStorage.get<string>("customCss"),
    ConfigStorage.get<string>("css.activeThemeId"),
    ConfigStorage.get<Theme[]>("css.themes"),
  ])
  return { savedCss, activeThemeId, savedThemes }
}

/**
 * Writes the entries one after the other; after a failure the rest stay unwritten. The error is
 * logged, not thrown, so the caller still applies its style.
 */
async function persist(settings: Record<string, string>, failure: string): Promise<void> {
  try {
    for (const [key, value] of Object.entries(settings)) await ConfigStorage.set(key, value)
  } catch (error) {
    console.error(failure, error)
  }
}

/** Keeps the user's style text over the pages', and the stored one in step with its theme. */
export function useCustomStyles(): void {
  const { key } = useLocation()
  const [css, setCss] = useState("")
  // A ref, so that `load` reads the latest announcement without being made anew, which would run
  // the effects that depend on it.
  const announced = useRef({ css: "", at: 0 })

  const load = useCallback(async (currentUiCss: string) => {
    try {
      const settings = await readStyleSettings()
      const decision = decideCustomCss({
        ...settings,
        currentUiCss,
        lastUiCssUpdateAt: announced.current.at,
      })
      if (decision.shouldSkipApply) return
      let { effectiveCss } = decision
      const { activeThemeId } = settings
      // A chosen theme that yields no CSS gives way to the default one. Id and text are stored
      // together, so that the next load finds them in agreement.
      if (!effectiveCss && activeThemeId && activeThemeId !== DEFAULT_THEME_ID) {
        effectiveCss = resolveThemeCss(DEFAULT_THEME_ID, [])
        await persist(
          { "css.activeThemeId": DEFAULT_THEME_ID, customCss: effectiveCss },
          "Failed to persist theme fallback:",
        )
      } else if (decision.shouldHealStorage) {
        await persist({ customCss: effectiveCss }, "Failed to heal custom CSS from active theme:")
      }
      setCss(effectiveCss)
      // Without this test every load that applies a style would announce the same text again.
      if (effectiveCss !== announced.current.css)
        dispatchWindowEvent("custom-css-updated", { customCss: effectiveCss })
    } catch (error) {
      console.error("Failed to load or heal custom CSS:", error)
    }
  }, [])

  // The address is followed too: a page may have stored another style and left.
  useEffect(() => void load(css), [load, css, key])

  useEffect(() => {
    const otherWindowChanged = ({ key: changed }: StorageEvent) => {
      // `storage` events reach the other windows of the origin, not the one that wrote. The key is
      // null when the whole storage was cleared; nothing is loaded then.
      if (changed?.includes("customCss") || changed?.includes("css.activeThemeId")) void load(css)
    }
    window.addEventListener("storage", otherWindowChanged)
    return () => window.removeEventListener("storage", otherWindowChanged)
  }, [load, css])

  useEffect(
    () =>
      onWindowEvent("custom-css-updated", ({ customCss }) => {
        if (customCss === undefined) return
        announced.current = { css: customCss, at: Date.now() }
        setCss(customCss)
      }),
    [],
  )

  // Runs before the browser paints. On a change, the cleanup from keepLastInHead removes the
  // former element before the next is added, so the id stays unique.
  useLayoutEffect(() => {
    const text = prepareCustomCss(css)
    if (!text) return
    const style = document.createElement("style")
    style.id = STYLE_ID
    style.textContent = text
    return keepLastInHead(style)
  }, [css])
}
