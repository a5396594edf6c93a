/*
 * Exercises the vault on top of the real encrypted store, with a test keychain and a fresh
 * temporary folder for each test. Each call to `open` makes a store that has read nothing yet, so
 * what it returns comes from the file, as after a restart. Reading through the bare store shows
 * what the vault wrote; reading through the vault shows what a caller gets.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { beforeEach, expect, it, onTestFinished } from "vitest"
import { testKeychain } from "../testing/testEnvironment.ts"
import { getStoreKey, openTokenStore } from "./tokenStore.ts"
import { tokenVault } from "./tokenVault.ts"

const VAULT_TEXT =
  "Le coffre sécurisé du système est indisponible. Déverrouillez-le pour connecter votre messagerie."

let folder = ""
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "orvel-jetons-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
})

const open = (machine = "machine-1") =>
  openTokenStore(
    join(folder, "gmail-store"),
    () => getStoreKey("gmail", machine),
    () => {},
  )

it("gives the tokens back at the next start, and shows them to no other program", () => {
  const keychain = testKeychain()
  const tokens = { access_token: "secret-é", expiry_date: 5 }
  tokenVault(open(), keychain).set("gmail-tokens", tokens)

  // Latin1 turns each byte into one character, so the pattern can search the encrypted bytes.
  expect(readFileSync(join(folder, "gmail-store"), "latin1")).not.toMatch(
    /gmail-tokens|access_token|ciphertext/,
  )
  // Even with the machine's key, the value is the keychain's.
  expect(JSON.stringify(open().get("gmail-tokens"))).not.toContain("access_token")
  expect(tokenVault(open(), keychain).get("gmail-tokens")).toEqual(tokens)

  tokenVault(open(), keychain).delete("gmail-tokens")
  expect(open().get("gmail-tokens")).toBeUndefined()
})

it("seals a value that an earlier version left in the clear", () => {
  open().set("gmail-tokens", { access_token: "ancien" })
  // The read itself rewrites the entry, which the next line sees through the bare store.
  expect(tokenVault(open(), testKeychain()).get("gmail-tokens")).toEqual({ access_token: "ancien" })
  expect(open().get("gmail-tokens")).toEqual({ vault: 1, ciphertext: expect.any(String) })
})

it("neither reads nor writes without a keychain, but knows that a mailbox was never connected", () => {
  const keychain = testKeychain()
  const vault = tokenVault(open(), keychain)
  vault.set("gmail-tokens", { access_token: "a" })
  keychain.locked = true
  expect(() => vault.get("gmail-tokens")).toThrow(VAULT_TEXT)
  expect(() => vault.set("gmail-tokens", {})).toThrow(VAULT_TEXT)
  // This key has no entry, so the vault answers before it asks for the keychain.
  expect(vault.get("gmail-agent-tokens")).toBeUndefined()
  keychain.locked = false
  expect(vault.get("gmail-tokens")).toEqual({ access_token: "a" })
})

it("stores nothing that the keychain would not give back", () => {
  const vault = tokenVault(open(), { ...testKeychain(), decrypt: () => "autre chose" })
  expect(() => vault.set("gmail-tokens", {})).toThrow("Vérification du coffre de la messagerie impossible.")
  expect(readdirSync(folder)).toEqual([])
})

it("sets aside a file that it cannot read, and takes new connections", () => {
  open().set("gmail-tokens", "a")
  // Another machine name gives another key, so decryption fails and the file is renamed before an
  // empty store answers.
  expect(open("machine-2").get("gmail-tokens")).toBeUndefined()
  expect(readdirSync(folder)).toEqual(["gmail-store.illisible"])

  // Six bytes in UTF-8, fewer than the 12-byte nonce, so unsealing fails here too.
  writeFileSync(join(folder, "gmail-store"), "coupé")
  const store = open()
  store.set("gmail-tokens", "b")
  expect(open().get("gmail-tokens")).toBe("b")
})
