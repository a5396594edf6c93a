/*
 * Checks which `file:` addresses the guard lets through, inside its root and among the files
 * announced one by one. The platform is given explicitly, so Windows and Linux rules are both
 * exercised whatever system runs the tests.
 */
import { expect, it } from "vitest"
import { creerGardeFichiers } from "./fileGuard.ts"

const linux = { racine: "/opt/orvel/interface", plateforme: "linux" } as const
/**
 * `String.raw` keeps the backslashes, which an ordinary string would take as escapes.
 */
const windows = { racine: String.raw`C:\Orvel\interface`, plateforme: "win32" } as const
const share = { racine: String.raw`\\serveur\partage\interface`, plateforme: "win32" } as const

// `interface-volee` begins with the root's name but fails because the guard compares with a
// trailing separator. `%2e%2e` is resolved as `..` and lands outside, whereas `..%2f` makes the
// conversion to a path throw, which counts as a refusal. Windows paths are compared in lower case,
// and a share's server name is part of the path.
it.each([
  { guard: linux, address: "file:///opt/orvel/interface/assets/page.js", allowed: true },
  { guard: linux, address: "file:///opt/orvel/interface/index.html?a=1#/projets", allowed: true },
  { guard: linux, address: "file:///opt/orvel/interface/", allowed: false },
  { guard: linux, address: "file:///opt/orvel/interface-volee/a.js", allowed: false },
  { guard: linux, address: "file:///etc/passwd", allowed: false },
  { guard: linux, address: "file:///opt/orvel/interface/../secret", allowed: false },
  { guard: linux, address: "file:///opt/orvel/interface/%2e%2e/secret", allowed: false },
  { guard: linux, address: "file:///opt/orvel/interface/..%2fsecret", allowed: false },
  { guard: linux, address: "file:///opt/orvel/interface/a%00.js", allowed: false },
  { guard: linux, address: "file://serveur/opt/orvel/interface/a.js", allowed: false },
  { guard: linux, address: "file://localhost/opt/orvel/interface/a.js", allowed: true },
  { guard: linux, address: "https://exemple.fr/opt/orvel/interface/a.js", allowed: false },
  { guard: linux, address: "pas une adresse", allowed: false },
  { guard: windows, address: "file:///c:/ORVEL/Interface/a.js", allowed: true },
  { guard: windows, address: "file:///C:/Windows/win.ini", allowed: false },
  { guard: share, address: "file://SERVEUR/partage/interface/a.js", allowed: true },
  { guard: share, address: "file://autre/partage/interface/a.js", allowed: false },
])("$guard.plateforme: $address, allowed $allowed", ({ guard, address, allowed }) => {
  expect(creerGardeFichiers(guard).autorise(address)).toBe(allowed)
})

it("keeps an announced file readable until each announcement is withdrawn, once", () => {
  const guard = creerGardeFichiers(linux)
  // Outside the root, so the announcements alone make it readable.
  const address = "file:///tmp/orvel-cr-1.html"
  const withdrawFirst = guard.permettre("/tmp/orvel-cr-1.html")
  const withdrawSecond = guard.permettre("/tmp/orvel-cr-1.html")
  withdrawFirst()
  // The count goes from 2 to 1 at the first withdrawal and stays there at its repetition;
  // otherwise it would reach 0 and cut off the second holder.
  withdrawFirst()
  expect(guard.autorise(address)).toBe(true)
  withdrawSecond()
  expect(guard.autorise(address)).toBe(false)
})

// Requests are resolved to absolute paths, so a relative root is refused at construction.
it("isn't built on a relative root", () => {
  expect(() => creerGardeFichiers({ racine: "interface", plateforme: "linux" })).toThrow(
    "garde des fichiers locaux : racine absolue requise",
  )
})
