import type { Jobs } from "./jobs/jobs.ts"
import type { FileStore } from "./storage/fileStore.ts"

/** What the outside world gives to the handlers; tests give their own. */
export interface Services {
  now(): Date
  fetch: typeof fetch
  environment: NodeJS.ProcessEnv
  files: FileStore
  jobs: Jobs
}
