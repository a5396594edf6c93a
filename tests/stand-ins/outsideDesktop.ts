/**
 * Loaded before the desktop process (`node --import`): what lies outside it and no test can reach is replaced. Addresses
 * lead where `ORVEL_TEST_ADDRESSES` says, and the keychain is the file that `ORVEL_TEST_KEYCHAIN` names, if it names one.
 */
import { existsSync, readFileSync, writeFileSync } from "node:fs"
import { createRequire } from "node:module"

const { ORVEL_TEST_ADDRESSES, ORVEL_TEST_KEYCHAIN: keychain } = process.env

const addresses = Object.entries<string>(JSON.parse(ORVEL_TEST_ADDRESSES ?? "{}"))
const { fetch } = globalThis
globalThis.fetch = (input, init) => {
  const address = String(input)
  const [outside, standIn] = addresses.find(([start]) => address.startsWith(start)) ?? ["", ""]
  return fetch(standIn + address.slice(outside.length), init)
}

if (keychain) {
  class Entry {
    getPassword = () => (existsSync(keychain!) ? readFileSync(keychain!, "utf8") : null)
    setPassword = (secret: string) => writeFileSync(keychain!, secret)
  }
  const require = createRequire(import.meta.url)
  const path = require.resolve("@napi-rs/keyring")
  require.cache[path] = { exports: { Entry }, loaded: true } as unknown as NodeJS.Module
}
