import { mkdirSync, realpathSync } from "node:fs"
import { createServer, type IncomingHttpHeaders } from "node:http"
import type { AddressInfo } from "node:net"
import { join } from "node:path"
import { onTestFinished } from "vitest"
import { createFakeRuntime, type FakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { createProjectFolders } from "../index.ts"

export const PROJECT = "chantier-1"

/** What the project's record answers: a status, and a body sent as it is when it is a text. */
export interface ProjectAnswer {
  status?: number
  headers?: Record<string, string>
  body?: unknown
}

export interface ProjectSite {
  /** A real path, in which the test makes what it needs. */
  folder: string
  runtime: FakeRuntime
  requests: { url?: string; headers: IncomingHttpHeaders }[]
  /** Decides the backend's next answers; they may wait. */
  answer(respond: () => ProjectAnswer | Promise<ProjectAnswer>): void
  announce(folders: string[]): void
  call(action: string, ...values: unknown[]): Promise<unknown>
  /** The user picks a folder for the project. */
  approve(folder: string): Promise<unknown>
  synchronise(): Promise<unknown>
  /** The application closes and opens again. */
  restart(): void
}

/** The channels of the project folders over a real disk, and a small backend. */
export async function openProjectSite(): Promise<ProjectSite> {
  const folder = realpathSync(temporaryFolder())
  const userData = join(folder, "orvel")
  mkdirSync(userData)
  const requests: ProjectSite["requests"] = []
  let respond: () => ProjectAnswer | Promise<ProjectAnswer> = () => ({ status: 404 })
  const server = createServer(async ({ url, headers }, response) => {
    requests.push({ url, headers })
    const { status = 200, headers: sent, body } = await respond()
    response.writeHead(status, sent).end(typeof body === "string" ? body : JSON.stringify(body))
  })
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  const { port } = server.address() as AddressInfo

  const start = () => {
    const runtime = createFakeRuntime({ folders: { userData } })
    const service = createProjectFolders({
      runtime,
      mainWindow: () => null,
      backendAddress: () => `http://127.0.0.1:${port}`,
      shellSecret: "secret-du-poste",
      resolveOfficecli: () => null,
      environment: {},
    })
    service.enregistrerCanaux()
    service.brancherIpc()
    return runtime
  }

  const site: ProjectSite = {
    folder,
    runtime: start(),
    requests,
    answer(next) {
      respond = next
    },
    announce(workingFolders) {
      respond = () => ({ body: { id: PROJECT, workingFolders } })
    },
    async call(action, ...values) {
      const window = await site.runtime.openWindow({
        title: "",
        width: 1,
        height: 1,
        backgroundColour: "",
        address: "",
      })
      return site.runtime.call(window, `orvel:${action}`, ...values)
    },
    approve(chosen) {
      site.runtime.answers.selectFolder = chosen
      return site.call("apercu:autoriser", PROJECT)
    },
    synchronise: () => site.call("apercu:synchroniser", PROJECT, "jeton"),
    restart() {
      site.runtime = start()
    },
  }
  return site
}
