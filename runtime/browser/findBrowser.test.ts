/*
 * Checks the browser search with a made-up environment, platform and existence test, so no browser
 * needs to be installed and each platform's paths can be checked on any system.
 */
import { expect, test } from "vitest"
import { findBrowser } from "./findBrowser.ts"

const windows = { ProgramFiles: "C:\\Program Files", "ProgramFiles(x86)": "C:\\Program Files (x86)" }

test.each([
  ["linux", { PATH: "/usr/local/bin:/usr/bin" }, "/usr/bin/chromium"],
  ["linux", { PATH: "/usr/bin", ORVEL_BROWSER: "/opt/mien" }, "/opt/mien"],
  [
    "darwin",
    { HOME: "/Users/claire" },
    "/Users/claire/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
  ],
  ["win32", windows, "C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe"],
] as const)("finds the browser on %s", (platform, environment, expected) => {
  // Only the expected path exists here, so a case passes only if the search builds exactly that
  // path.
  expect(findBrowser(environment, platform, (path) => path === expected)).toBe(expected)
})

test("says in one sentence what is missing", () => {
  expect(() => findBrowser({ PATH: "/usr/bin" }, "linux", () => false)).toThrow(/installez l’un d’eux/)
  expect(() => findBrowser({ ORVEL_BROWSER: "/absent" }, "linux", () => false)).toThrow(
    /introuvable : \/absent/,
  )
})
