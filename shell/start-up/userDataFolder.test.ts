/*
 * Creates files under a temporary application-data folder, settles the user-data folder of a fake
 * application and checks which one it ends up with.
 */
import { mkdirSync, writeFileSync } from "node:fs"
import { dirname, join } from "node:path"
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { settleUserDataFolder } from "./userDataFolder.ts"

// The default wins when it holds data, then the newest name that does: OrvelV5 goes before Orvel
// V3. A cache alone counts for nothing, as only `storage` or `orvel.db` marks data.
it.each([
  { holding: [], chosen: "Orvel Brisal" },
  { holding: ["Orvel V3/orvel.db"], chosen: "Orvel V3" },
  { holding: ["Orvel V3/orvel.db", "OrvelV5/storage/a"], chosen: "OrvelV5" },
  { holding: ["Orvel V3/orvel.db", "Orvel Brisal/storage/a"], chosen: "Orvel Brisal" },
  { holding: ["Orvel/cache/a"], chosen: "Orvel Brisal" },
])("takes $chosen when the data lies in $holding", ({ holding, chosen }) => {
  const applicationData = temporaryFolder()
  for (const file of holding) {
    mkdirSync(dirname(join(applicationData, file)), { recursive: true })
    // Empty files will do, since only their existence is looked at.
    writeFileSync(join(applicationData, file), "")
  }
  const { application } = createFakeRuntime({
    folders: { applicationData, userData: join(applicationData, "Orvel Brisal") },
  })
  settleUserDataFolder(application)
  expect(application.folder("userData")).toBe(join(applicationData, chosen))
})
