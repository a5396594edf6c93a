import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react"

export interface Reading<Data> {
  /** The last answer; absent until the first one. */
  data: Data | undefined
  /** Why the last read failed, until one succeeds. */
  error: unknown
  isReading: boolean
  /** Reads again, what is shown staying on screen; ends with the read, whatever its outcome. */
  reload: () => Promise<void>
}

/**
 * Reads what a screen shows, again whenever the key changes; without a key, nothing is read. The newest read wins: what
 * was asked before it, or for another key, is abandoned and its answer dropped.
 */
export function useReading<Key extends string | number, Data>(
  key: Key | null | undefined,
  read: (key: Key, signal: AbortSignal) => Promise<Data>,
): Reading<Data> {
  type Outcome = { key: typeof key; data?: Data; error?: unknown; isReading: boolean }
  const [outcome, setOutcome] = useState<Outcome>()
  const newest = useRef<AbortController>(null)
  const latestRead = useRef(read)
  useLayoutEffect(() => {
    latestRead.current = read
  })

  const load = useCallback(async () => {
    newest.current?.abort()
    if (key == null) return
    const { signal } = (newest.current = new AbortController())
    const note = (change: Omit<Outcome, "key">) => {
      if (!signal.aborted) setOutcome((before) => ({ ...(before?.key === key && before), key, ...change }))
    }
    note({ isReading: true })
    try {
      note({ data: await latestRead.current(key, signal), error: undefined, isReading: false })
    } catch (error) {
      note({ error, isReading: false })
    }
  }, [key])

  useEffect(() => {
    void load()
    return () => newest.current?.abort()
  }, [load])

  const { data, error, isReading = key != null } = outcome?.key === key ? (outcome ?? {}) : {}
  return { data, error, isReading, reload: load }
}
