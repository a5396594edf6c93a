/** A storage that never throws: refused, it reads as empty and drops what is written. */
export interface SafeStorage {
  get(key: string): string | null
  /** `null` removes the key. Answers whether the storage took it. */
  set(key: string, value: string | null): boolean
  keys(): string[]
  /** The value read as JSON; nothing when absent or unreadable. */
  getJson(key: string): unknown
  setJson(key: string, value: unknown): boolean
}

/** `open` is called at each access, since merely naming a refused storage throws. */
export function safeStorage(open: () => Storage): SafeStorage {
  function attempt<Result>(access: (storage: Storage) => Result, otherwise: Result): Result {
    try {
      return access(open())
    } catch {
      return otherwise
    }
  }

  const storage: SafeStorage = {
    get: (key) => attempt((opened) => opened.getItem(key), null),
    set: (key, value) =>
      attempt((opened) => {
        if (value === null) opened.removeItem(key)
        else opened.setItem(key, value)
        return true
      }, false),
    keys: () =>
      attempt((opened) => Array.from({ length: opened.length }, (_, index) => opened.key(index) ?? ""), []),
    getJson: (key) => {
      try {
        return JSON.parse(storage.get(key) ?? "null") ?? undefined
      } catch {
        return undefined
      }
    },
    setJson: (key, value) => storage.set(key, JSON.stringify(value)),
  }
  return storage
}

export const localStore = safeStorage(() => window.localStorage)
export const sessionStore = safeStorage(() => window.sessionStorage)
