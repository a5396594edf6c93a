/*
 * Checks where data and resources are looked for, with a described machine and literal paths, so
 * that the results do not depend on the system that runs the tests.
 */
import { posix } from "node:path"
import { expect, test } from "vitest"
import { applicationFolders, applicationLayout } from "./applicationFolders.ts"

test.each([
  ["linux", {}, "/home/claire/.config/Orvel Brisal"],
  ["linux", { XDG_CONFIG_HOME: "/reglages" }, "/reglages/Orvel Brisal"],
  ["darwin", {}, "/home/claire/Library/Application Support/Orvel Brisal"],
  ["win32", { APPDATA: "C:\\Users\\claire\\Roaming" }, "C:\\Users\\claire\\Roaming\\Orvel Brisal"],
] as const)("keeps the user’s data where %s wants it", (platform, environment, expected) => {
  // The home stays a posix path even for win32: APPDATA is set in that case, so the home plays no
  // part in the expected folder.
  const machine = { platform, environment, home: "/home/claire", temporary: "/tmp" }
  expect(applicationFolders(machine).userData).toBe(expected)
})

test("keeps everything in the folder that was chosen for it", () => {
  const environment = { ORVEL_USER_DATA: "/essai" }
  const machine = { platform: "darwin", environment, home: "/home/claire", temporary: "/tmp" } as const
  expect(applicationFolders(machine)).toMatchObject({
    userData: "/essai",
    applicationData: "/essai",
    logs: "/essai/logs",
  })
})

test("finds its resources beside the installed program, and in the last build from the sources", () => {
  expect(applicationLayout("/opt/orvel/shell/main.js", posix)).toEqual({
    packaged: true,
    resources: "/opt/orvel/resources",
  })
  // Two levels up from the entry is `/work/orvel`; the `.ts` ending then adds `build`.
  expect(applicationLayout("/work/orvel/shell/main.ts", posix)).toEqual({
    packaged: false,
    resources: "/work/orvel/build/resources",
  })
})
