/*
 * Keeps preferences as JSON text in the storage it is given, under keys that share one prefix. The
 * prefix is added on the way in and never shown to callers, and it lets `clear` leave the other
 * entries of the same storage alone. Text that does not parse reads as absent, whereas a failed
 * write throws.
 */
import { localStore, type SafeStorage } from "../storage/safeStorage.ts"

const PREFIX = "__orvel_config:"

/** The pages' preferences, one JSON value per key. */
export interface ConfigurationStorage {
  get<Value = unknown>(key: string): Promise<Value | undefined>
  /** `undefined` and `null` remove the key. Rejects when the storage does not take the value. */
  set<Value>(key: string, value: Value): Promise<Value>
  remove(key: string): Promise<void>
  clear(): Promise<void>
}

export function createConfigStorage(storage: SafeStorage): ConfigurationStorage {
  return {
    async get<Value>(key: string) {
      const text = storage.get(PREFIX + key)
      if (text === null) return undefined
      try {
        return JSON.parse(text) as Value
      } catch {
        console.warn("[configuration] préférence illisible :", key)
        return undefined
      }
    },
    async set(key, value) {
      // `== null` catches `undefined` too, for which `JSON.stringify` would give no text to store.
      if (!storage.set(PREFIX + key, value == null ? null : JSON.stringify(value)))
        throw new Error("Ce réglage n’a pas pu être enregistré sur ce poste.")
      return value
    },
    async remove(key) {
      storage.set(PREFIX + key, null)
    },
    async clear() {
      for (const key of storage.keys()) if (key.startsWith(PREFIX)) storage.set(key, null)
    },
  }
}

export const ConfigStorage = createConfigStorage(localStore)
