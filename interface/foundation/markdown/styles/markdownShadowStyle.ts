import { ConfigStorage } from "../../access/configStorage.ts"
import { onWindowEvent } from "../../state/windowEvents.ts"
import { prepareCustomCss } from "../../theme/customStyles.ts"
import codeBox from "./codeBox.css?raw"
import markdown from "./markdown.css?raw"

/*
 * One sheet of each kind for all the texts of the page. The colours come with the theme by themselves: variables reach
 * into an isolated root.
 */
const fixedStyleSheet = new CSSStyleSheet()
const customStyleSheet = new CSSStyleSheet()
/** Filled with the typesetter, once a text has a formula. */
export const mathStyleSheet = new CSSStyleSheet()

let isStarted = false

function start(): void {
  isStarted = true
  fixedStyleSheet.replaceSync(markdown + codeBox)
  let isNewer = false
  onWindowEvent("custom-css-updated", (detail) => {
    if (!detail || !("customCss" in detail)) return
    isNewer = true
    customStyleSheet.replaceSync(prepareCustomCss(detail.customCss ?? ""))
  })
  ConfigStorage.get<string>("customCss").then(
    (css) => {
      if (!isNewer) customStyleSheet.replaceSync(prepareCustomCss(css ?? ""))
    },
    (error: unknown) => console.error("Failed to load custom CSS:", error),
  )
}

/** Dresses an isolated root; the user's own styles come last. */
export function markdownShadowStyle(root: ShadowRoot): void {
  if (!isStarted) start()
  root.adoptedStyleSheets = [mathStyleSheet, fixedStyleSheet, customStyleSheet]
}
