/*
 * Puts the service together from its environment: the database first, then the file store and the
 * jobs that rest on it, then the router, the caller checks and the application. A request enters
 * through `answer` and goes to that application. The web host is optional, and when there is one
 * it replaces the plain way to identify callers. The caller must call `close` at the end, which
 * stops the cleaning and closes the database.
 */
import { mkdirSync } from "node:fs"
import { join } from "node:path"
import type { Server } from "node:http"
import type { Family } from "./family.ts"
import { createApplication } from "./http/application.ts"
import { createFindRouter } from "./http/familyRouter.ts"
import { allowedOrigins } from "./http/origins.ts"
import { createIdentify, hasIdentityService, type Identify } from "./identity/identify.ts"
import { LOCAL_OWNER } from "./identity/user.ts"
import { Jobs } from "./jobs/jobs.ts"
import { projects } from "./projects/projectTable.ts"
import type { Services } from "./services.ts"
import { Creations } from "./storage/creations.ts"
import { Database } from "./storage/database.ts"
import { FileStore } from "./storage/fileStore.ts"
import { Records } from "./storage/records.ts"

export interface Setting extends Pick<Services, "environment" | "now" | "fetch"> {
  families: Family[]
  port: number
}

export interface Service {
  answer(request: Request): Response | Promise<Response>
  /** Loads what the first screen asks for, while its window opens. */
  warmUp(): Promise<unknown>
  /** Keeps lines open to the pages that a browser shows. */
  holdLines(server: Server): void
  close(): void
}

/**
 * The store spares an unnamed file for its first ten minutes, so one saved just after a round may
 * outlast the next and go in the one after.
 */
const CLEANING_EVERY_MS = 10 * 60_000

/** Opens the user's data and puts the service together around it. */
export async function startService({ families, port, environment, now, fetch }: Setting): Promise<Service> {
  const folder = environment.ORVEL_BOITE_NOIRE
  if (!folder) throw new Error("ORVEL_BOITE_NOIRE must name the user-data folder.")
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  const database = new Database(join(folder, "orvel.db"), families)
  // An empty variable counts as unset here, and the files then go beside the database.
  const storage = environment.ORVEL_STORAGE_DIR || join(folder, "storage")
  const files = new FileStore(storage, database, now)
  // The timer does not keep the process alive by itself. A failed round is logged and the next one
  // tries again; uncaught, its rejection could end the process.
  const cleaning = setInterval(() => files.removeUnused().catch(console.error), CLEANING_EVERY_MS).unref()
  const services: Services = { now, fetch, environment, files, jobs: new Jobs(database, now) }

  // The demo is filled in while the local owner has no project, so a restart does not add it to
  // existing work.
  if (environment.ORVEL_DEMO === "1" && isEmpty(new Records(database, LOCAL_OWNER.tenant, now))) {
    const { runDemoProcess } = await import("./demo/runDemoProcess.ts")
    await runDemoProcess(folder, storage, now())
  }

  const hasTokens = hasIdentityService(environment)
  const ground = { database, creations: new Creations(database, now), services }
  const findRouter = createFindRouter(families, ground)
  const identify = createIdentify(services)
  const web = await openWebHost(services, identify)
  const application = createApplication({
    callers: {
      origins: allowedOrigins(environment.ALLOWED_ORIGINS ?? "", hasTokens),
      shellSecret: environment.ORVEL_SHELL_SECRET,
      openOnPort: hasTokens && !web ? undefined : port,
    },
    identify: web?.identify ?? identify,
    findRouter,
    web,
  })
  return {
    answer: (request) => application.fetch(request),
    warmUp: () => findRouter("/api/moex/projects"),
    holdLines: (server) => web?.holdLines(server),
    close() {
      // The timer stops first, because a round begun after the close would query a closed
      // database.
      clearInterval(cleaning)
      database.close()
    },
  }
}

function isEmpty(records: Records): boolean {
  return records.count(projects) === 0
}

/**
 * Gives undefined when no pages folder is set, and the host's module is then not loaded at all.
 */
async function openWebHost(services: Services, identify: Identify) {
  const folder = services.environment.ORVEL_WEB_PAGES
  if (!folder) return undefined
  const { createWebHost } = await import("./web/webHost.ts")
  return createWebHost({ folder, services, identify })
}
