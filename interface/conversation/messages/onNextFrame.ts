/** A hidden window draws no frame, and has to go on all the same. */
const HIDDEN_WAIT_MS = 100

/** Runs once, with the window's next frame. */
export function onNextFrame(run: () => void): void {
  const frame = requestAnimationFrame(runOnce)
  const timer = setTimeout(runOnce, HIDDEN_WAIT_MS)
  function runOnce(): void {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    run()
  }
}
