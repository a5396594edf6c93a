import { useEffect, useEffectEvent } from "react"

interface RecurringJobOptions {
  enabled?: boolean
  /** The window's events that also start it. */
  on?: readonly ("focus" | "visibilitychange" | "online")[]
}

const ON_FOCUS = ["focus"] as const

/** Runs a job now, at every period and when the user comes back to the window, for as long as the screen is there. */
export function useRecurringJob(
  job: () => unknown,
  everyMs: number,
  { enabled = true, on = ON_FOCUS }: RecurringJobOptions = {},
): void {
  const run = useEffectEvent(() => void job())
  const events = on.join(" ")
  useEffect(() => {
    if (!enabled) return
    run()
    const listening = new AbortController()
    // The document's change of visibility reaches the window too.
    for (const name of events.split(" ")) window.addEventListener(name, run, { signal: listening.signal })
    const timer = setInterval(run, everyMs)
    return () => {
      clearInterval(timer)
      listening.abort()
    }
  }, [enabled, everyMs, events])
}
