let quietUntil = -Infinity

/** For a moment after a conversation is opened by touch, its send box does not bring up the keyboard. */
export function startQuietWindow(durationMs = 700): void {
  quietUntil = performance.now() + Math.max(0, durationMs)
}

export function inQuietWindow(): boolean {
  return performance.now() < quietUntil
}

export function blurActiveElement(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}
