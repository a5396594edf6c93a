/**
 * `npm run dev`: the whole application from its sources, with live reload, in a profile of its own. It never touches the
 * data or the mailboxes of an installed copy.
 */
import { join, resolve } from "node:path"
import { applicationFolders, thisMachine } from "#runtime/chromium/applicationFolders.ts"
import { createChromiumRuntime } from "#runtime/chromium/index.ts"
import { waitForServer } from "./backend/health.ts"
import { portOccupe } from "./backend/ports.ts"
import { servePages } from "./development/servePages.ts"
import { startBackend } from "./development/startBackend.ts"
import { withTitle } from "./development/withTitle.ts"
import { errorMessage } from "./errorMessage.ts"
import { planClosing } from "./start-up/closeDesktop.ts"
import { createDesktop } from "./start-up/createDesktop.ts"
import { openDesktop } from "./start-up/openDesktop.ts"
import { guardOutputStreams } from "./start-up/outputStreams.ts"
import { isFirstInstance } from "./start-up/singleInstance.ts"
import { outliveErrors } from "./start-up/unexpectedErrors.ts"

const ROOT = resolve(import.meta.dirname, "..")
const PORT = 3140
/** Nothing listens there: the mailbox bridges of an installed copy stay out of reach. */
const ABSENT_BRIDGES = {
  GMAIL_BRIDGE_URL: "http://127.0.0.1:3141",
  OUTLOOK_BRIDGE_URL: "http://127.0.0.1:3142",
}
const PAGES_PORT = 3143
const PAGES_ORIGIN = `http://127.0.0.1:${PAGES_PORT}`
const START_LIMIT = 90_000

guardOutputStreams(process)

const { applicationData } = applicationFolders(thisMachine())
const profile = join(applicationData, "Orvel SDK local")
const chromium = await createChromiumRuntime({
  name: "Orvel Tovan SDK local",
  folders: { userData: profile, logs: join(profile, "logs") },
})
const runtime = withTitle(chromium, "Orvel Tovan — SDK LOCAL")
const { application } = runtime

function fail(error: unknown): void {
  console.error(errorMessage(error))
  application.quit()
}

async function open(): Promise<void> {
  Object.assign(process.env, { ORVEL_BRISAL_PORT: String(PORT), ORVEL_AGENT_ENGINE: "anthropic-sdk" })
  const desktop = createDesktop(runtime, process, `${PAGES_ORIGIN}/`)
  planClosing(desktop, process)
  if (await portOccupe(PORT)) throw new Error(`Le port ${PORT} est déjà utilisé par un autre programme.`)

  await desktop.referenceReader.startReferenceBridge().catch((error: unknown) => {
    console.warn(`Lecteur de pages indisponible : ${errorMessage(error)}`)
  })
  const environment = (await desktop.prepareEnvironment())(PORT)
  const server = startBackend(ROOT, join(profile, "backend-sdk.log"), {
    ...environment,
    NODE_ENV: "development",
    ORVEL_AGENT_ENGINE: "anthropic-sdk",
    ORVEL_SDK_LOCAL: "1",
    ...ABSENT_BRIDGES,
    ALLOWED_ORIGINS: `${environment.ALLOWED_ORIGINS},${PAGES_ORIGIN}`,
  })
  process.on("exit", () => server.kill())
  server.on("error", fail)
  server.on("exit", () => application.quit())

  const backendReady = waitForServer(PORT, START_LIMIT, undefined, (status) => status > 0 && status < 500)
  await Promise.all([
    servePages(ROOT, PAGES_PORT),
    backendReady.catch(() => {
      throw new Error("Backend SDK non prêt ; consulter backend-sdk.log dans le profil séparé.")
    }),
    application.whenReady(),
  ])
  await openDesktop(desktop)
  outliveErrors(process, runtime.dialogs)
}

if (await isFirstInstance(application)) await open().catch(fail)
