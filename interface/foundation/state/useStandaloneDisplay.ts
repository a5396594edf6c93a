import { useState } from "react"

function isStandalone(): boolean {
  try {
    return (
      window.matchMedia("(display-mode: standalone)").matches ||
      (navigator as { standalone?: boolean }).standalone === true
    )
  } catch {
    return false
  }
}

/** Whether the page runs as an installed web application, without the browser's own controls. */
export function useStandaloneDisplay(): boolean {
  return useState(isStandalone)[0]
}
