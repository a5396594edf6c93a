/** What a window keeps, for tests without one. */
export function memoryStorage(): Storage {
  const values = new Map<string, string>()
  return {
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, value),
    removeItem: (key) => void values.delete(key),
    clear: () => values.clear(),
    // Follows the order of insertion, and gives null past the end.
    key: (position) => [...values.keys()][position] ?? null,
    // A getter, because a plain field would keep the size at creation.
    get length() {
      return values.size
    },
  }
}
