import type { DesktopRuntime } from "#runtime/desktopRuntime.ts"

/** Gives every window this title, whatever its page asks for. */
export function withTitle(runtime: DesktopRuntime, title: string): DesktopRuntime {
  return {
    ...runtime,
    openWindow({ bridgeScript, ...options }) {
      const kept = bridgeScript && `${bridgeScript};(${keepTitle})(${JSON.stringify(title)})`
      return runtime.openWindow({ ...options, title, bridgeScript: kept })
    },
  }
}

/** Runs in the page, from its source text. */
function keepTitle(title: string): void {
  Object.defineProperty(document, "title", {
    get: () => title,
    set() {
      document.querySelector("title")!.textContent = title
    },
  })
}
