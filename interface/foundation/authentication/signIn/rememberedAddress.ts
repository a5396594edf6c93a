import { localStore, type SafeStorage } from "../../storage/safeStorage.ts"

const CHOICE_KEY = "rememberMe"
const ADDRESS_KEY = "rememberedUsername"

/** The address of the last sign-in, when the user asked for it; kept encoded, so that it is not read at a glance. */
export function readRememberedAddress(storage: SafeStorage = localStore): string | undefined {
  if (storage.get(CHOICE_KEY) !== "true") return undefined
  try {
    return decodeURIComponent(atob(storage.get(ADDRESS_KEY) ?? ""))
  } catch {
    return ""
  }
}

export function rememberAddress(address: string | null, storage: SafeStorage = localStore): void {
  storage.set(CHOICE_KEY, address === null ? null : "true")
  storage.set(ADDRESS_KEY, address === null ? null : btoa(encodeURIComponent(address)))
  // An earlier version kept the password here.
  storage.set("rememberedPassword", null)
}
