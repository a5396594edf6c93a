/*
 * Builds the source of a script that draws the menu in a page and posts the chosen role through a
 * binding. One variable, marked, holds what is open: keys and mouse change it through mark, which
 * redraws the whole bar from it. Listeners on the window work in the capture phase, ahead of those
 * on the page's elements.
 */
import type { WindowMessage } from "../page/mannersScript.ts"
import type { DrawnMenu } from "./menuRoles.ts"
import { MENU_STYLE } from "./menuStyle.ts"

/**
 * Travels as JSON, so it can hold plain data only.
 */
interface MenuSettings {
  binding: string
  menus: DrawnMenu[]
  style: string
  /** Elsewhere than on macOS, where that key writes characters. */
  opensWithAlt: boolean
}

export function menuSource(binding: string, menus: DrawnMenu[], platform: NodeJS.Platform): string {
  const settings: MenuSettings = { binding, menus, style: MENU_STYLE, opensWithAlt: platform !== "darwin" }
  // The function goes in as its own text, so its body can't use an import or a constant of this
  // module: whatever it needs must come through the settings.
  return `(${installMenu})(${JSON.stringify(settings)})`
}

/**
 * Draws the application's menu over the page, when Alt or F10 asks for it. It runs from its source text, apart from the
 * page's own scripts. The menu never takes the focus: its editing entries act on the field where the user was.
 */
function installMenu({ binding, menus, style, opensWithAlt }: MenuSettings): void {
  // Frames draw no menu of their own, and without menus Alt and F10 stay with the page.
  if (window !== window.top || menus.length === 0) return
  const post = (globalThis as unknown as Record<string, (text: string) => void>)[binding]!

  /** Which menu is marked, and which of its entries; no entry while the menu is closed, -1 when none is marked yet. */
  let marked: { menu: number; entry: number | null } | null = null
  let bar: { host: HTMLElement; root: ShadowRoot } | null = null
  // True from the press of Alt until another key, a pointer press or a loss of focus, so that
  // Alt+click doesn't open the menu.
  let altAlone = false

  function createBar(): { host: HTMLElement; root: ShadowRoot } {
    const host = document.createElement("div")
    // A popover lies above the page whatever its z-index. Being manual, it isn't closed by the
    // browser on Escape or a click outside; the listeners below do that.
    host.popover = "manual"
    host.style.cssText =
      "all:initial;position:fixed;inset:0 0 auto 0;width:100%;padding:0;border:0;background:none"
    const root = host.attachShadow({ mode: "closed" })
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(style)
    root.adoptedStyleSheets = [sheet]
    // Otherwise a click on a menu button would take the focus from the user's field.
    host.addEventListener("mousedown", (event) => event.preventDefault())
    return { host, root }
  }

  function element(
    name: string,
    attributes: Record<string, string>,
    ...children: (Node | string)[]
  ): HTMLElement {
    const made = document.createElement(name)
    for (const [key, value] of Object.entries(attributes)) made.setAttribute(key, value)
    made.append(...children)
    return made
  }

  function mark(next: typeof marked): void {
    marked = next
    if (!marked) {
      bar?.host.remove()
      return
    }
    bar ??= createBar()
    bar.root.replaceChildren(element("nav", { role: "menubar" }, ...menus.map(drawMenu)))
    // Closing removes the host, which also hides the popover, so each opening needs both steps
    // below.
    if (bar.host.isConnected) return
    document.documentElement.append(bar.host)
    bar.host.showPopover()
  }

  function drawMenu({ label, entries }: DrawnMenu, menu: number): HTMLElement {
    const isMarked = marked?.menu === menu
    const isOpen = isMarked && marked?.entry !== null
    const title = element("button", { role: "menuitem", "aria-expanded": String(isOpen) }, label)
    title.addEventListener("click", () => mark(isOpen ? null : { menu, entry: -1 }))
    title.addEventListener("mouseenter", () => {
      // Hovering moves the mark along a closed bar; if a menu is open, it opens the other one with
      // no entry marked.
      if (marked && marked.menu !== menu) mark({ menu, entry: marked.entry === null ? null : -1 })
    })
    const panel = isOpen ? [element("div", { role: "menu" }, ...entries.map(drawEntry))] : []
    return element("div", isMarked ? { class: "marked" } : {}, title, ...panel)
  }

  function drawEntry(entry: DrawnMenu["entries"][number], index: number): HTMLElement {
    if ("separator" in entry) return element("hr", {})
    const { role, label, shortcut } = entry
    const item = element("button", { role: "menuitem" }, label, element("kbd", {}, shortcut))
    if (marked?.entry === index) item.className = "marked"
    item.addEventListener("mousemove", () => {
      // Redrawing only on a change keeps the same button in place between press and click.
      if (marked && marked.entry !== index) mark({ menu: marked.menu, entry: index })
    })
    item.addEventListener("click", () => choose(role))
    return item
  }

  function choose(role: string): void {
    mark(null)
    post(JSON.stringify({ role } satisfies WindowMessage))
  }

  /** The next entry that can be chosen, going round. */
  function neighbour(menu: number, from: number, step: 1 | -1): number {
    const { entries } = menus[menu]!
    let entry = from
    // Adding the length keeps the index from going negative: among 4 entries, 0 and a step of -1
    // give 3, while -1 and a step of 1 give 0. The loop ends because drawnMenus keeps no menu made
    // of separators alone.
    do entry = (entry + step + entries.length) % entries.length
    while ("separator" in entries[entry]!)
    return entry
  }

  function useMenuKey(key: string, { menu, entry }: { menu: number; entry: number | null }): void {
    const { entries } = menus[menu]!
    const chosen = entry === null ? undefined : entries[entry]
    const beside = (step: number) => (menu + step + menus.length) % menus.length
    // Beside an open menu the next one opens on its first entry; on a closed bar only the mark
    // moves.
    const sideways = (step: number) =>
      mark({ menu: beside(step), entry: entry === null ? null : neighbour(beside(step), -1, 1) })
    // Escape goes back one level, from the open menu to the bar, then to nothing. ArrowUp counts
    // from 0 when no entry is marked, and so goes round to the last.
    if (key === "Escape") mark(entry === null ? null : { menu, entry: null })
    else if (key === "ArrowLeft") sideways(-1)
    else if (key === "ArrowRight") sideways(1)
    else if (key === "ArrowDown") mark({ menu, entry: neighbour(menu, entry ?? -1, 1) })
    else if (key === "ArrowUp") mark({ menu, entry: neighbour(menu, Math.max(entry ?? 0, 0), -1) })
    else if (key === "Enter" || key === " ") {
      if (chosen && "role" in chosen) choose(chosen.role)
      else mark({ menu, entry: neighbour(menu, -1, 1) })
    } else if (key.length === 1) {
      // NFD splits É into E and its accent, so typing e finds Édition; typing é finds it too, but
      // not a label that starts with a bare e.
      const plain = (text: string) => text.normalize("NFD").toLowerCase()
      const startsWithKey = ({ label }: { label: string }) => plain(label).startsWith(plain(key))
      const found = (entry === null ? menus : entries).findIndex(
        (item) => "label" in item && startsWithKey(item),
      )
      if (found >= 0)
        mark(entry === null ? { menu: found, entry: neighbour(found, -1, 1) } : { menu, entry: found })
    }
  }

  const listenFirst = { capture: true }
  window.addEventListener(
    "keydown",
    (event) => {
      // Set anew at each key: one pressed during Alt clears it, and so does the repeat of an Alt
      // held down.
      altAlone = event.key === "Alt" && !event.repeat && opensWithAlt
      // Modifiers pass by an open menu, which lets the release of a lone Alt close it.
      const isModifier = ["Alt", "Control", "Shift", "Meta"].includes(event.key)
      if (event.key === "F10" && !event.shiftKey) mark(marked ? null : { menu: 0, entry: null })
      else if (marked && !isModifier) useMenuKey(event.key, marked)
      else return
      // While the menu is marked, even a key that it has no use for stops here.
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    listenFirst,
  )
  window.addEventListener(
    "keyup",
    (event) => {
      // Only at the release is it known that no other key joined Alt.
      if (event.key !== "Alt" || !altAlone) return
      altAlone = false
      event.preventDefault()
      mark(marked ? null : { menu: 0, entry: null })
    },
    listenFirst,
  )
  window.addEventListener(
    "pointerdown",
    (event) => {
      altAlone = false
      // The path stops at the host, as the shadow root is closed. The bar exists whenever
      // something is marked, since mark creates it.
      if (marked && !event.composedPath().includes(bar!.host)) mark(null)
    },
    listenFirst,
  )
  window.addEventListener("blur", () => {
    // The release of Alt may go to another window and never arrive here.
    altAlone = false
    if (marked) mark(null)
  })
}
