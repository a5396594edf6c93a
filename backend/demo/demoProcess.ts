/**
 * The process that fills an empty database with the demonstration site, then ends: what writes documents is heavy, and
 * serves the first start alone.
 */
import { join } from "node:path"
import { families } from "#backend/families.ts"
import { LOCAL_OWNER } from "#backend/identity/user.ts"
import { Database } from "#backend/storage/database.ts"
import { FileStore } from "#backend/storage/fileStore.ts"
import { Records } from "#backend/storage/records.ts"
import { fillDemoSite } from "./fillDemoSite.ts"

const [folder, storage, today] = process.argv.slice(2) as [string, string, string]
process.umask(0o077)
const now = () => new Date(today)
const database = new Database(join(folder, "orvel.db"), families)
await fillDemoSite({
  records: new Records(database, LOCAL_OWNER.tenant, now),
  files: new FileStore(storage, database, now),
  now,
  folder,
})
database.close()
