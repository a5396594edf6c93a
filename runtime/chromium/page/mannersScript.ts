import type { DrawnMenu } from "../menu/menuRoles.ts"

/** What the scripts of the window's own world say to the desktop process. */
export type WindowMessage = { role: string } | { newWindow: string }

/** Shortcuts by which a browser offers what an application doesn't: tabs, history, downloads, page sources. */
const BROWSER_SHORTCUTS =
  "Mod+N Mod+T Mod+O Mod+S Mod+P Mod+U Mod+H Mod+J Mod+D Mod+Shift+N Mod+Shift+T Mod+Shift+O Mod+Shift+B Mod+Shift+A Mod+Shift+D Mod+Shift+M Mod+Shift+P Mod+Shift+Q Mod+Shift+DELETE Alt+HOME Shift+ESCAPE F1 F7"

/** Those that the browser serves as the menu promises, when the menu has the role. */
const BROWSER_SHORTCUTS_OF_ROLES = {
  reload: "Mod+R Mod+Shift+R F5 Shift+F5 Mod+F5",
  toggleDevTools: "F12 Mod+Shift+I Mod+Shift+J Mod+Shift+C",
}

/** Those that the browser doesn't know. */
const OWN_SHORTCUTS_OF_ROLES = { quit: "Mod+Q", minimize: "Mod+M" }

export interface Shortcuts {
  blocked: string[]
  roles: Record<string, string>
}

export function windowShortcuts(menus: DrawnMenu[]): Shortcuts {
  const offered = new Set(
    menus.flatMap(({ entries }) => entries.flatMap((entry) => ("role" in entry ? [entry.role] : []))),
  )
  const unoffered = Object.entries(BROWSER_SHORTCUTS_OF_ROLES).filter(([role]) => !offered.has(role))
  const own = Object.entries(OWN_SHORTCUTS_OF_ROLES).filter(([role]) => offered.has(role))
  return {
    blocked: [BROWSER_SHORTCUTS, ...unoffered.map(([, keys]) => keys)].join(" ").split(" "),
    roles: Object.fromEntries(own.map(([role, key]) => [key, role])),
  }
}

export function mannersSource(binding: string, menus: DrawnMenu[]): string {
  return `(${installManners})(${JSON.stringify({ binding, shortcuts: windowShortcuts(menus) })})`
}

/**
 * Keeps a page's window from behaving as a browser's. It runs from its source text, in every frame, apart from the
 * page's own scripts and after their handlers: what they took is theirs.
 */
function installManners({ binding, shortcuts }: { binding: string; shortcuts: Shortcuts }): void {
  const post = (globalThis as unknown as Record<string, (text: string) => void>)[binding]!
  const say = (message: WindowMessage) => post(JSON.stringify(message))

  window.addEventListener("keydown", (event) => {
    if (event.defaultPrevented) return
    const modifiers = [
      ...(event.ctrlKey || event.metaKey ? ["Mod"] : []),
      ...(event.altKey ? ["Alt"] : []),
      ...(event.shiftKey ? ["Shift"] : []),
    ]
    const shortcut = [...modifiers, event.key.toUpperCase()].join("+")
    const role = shortcuts.roles[shortcut]
    if (role || shortcuts.blocked.includes(shortcut)) event.preventDefault()
    if (role) say({ role })
  })

  window.addEventListener("contextmenu", (event) => event.preventDefault())

  function keepInWindow(event: MouseEvent): void {
    if (event.defaultPrevented || event.button === 2) return
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement)
    if (!link?.href || link.hasAttribute("download")) return
    const asksForWindow = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey
    if (!asksForWindow && link.target !== "_blank") return
    event.preventDefault()
    say({ newWindow: link.href })
  }
  window.addEventListener("click", keepInWindow)
  window.addEventListener("auxclick", keepInWindow)
}
