/*
 * Runs the whole service inside the test's own process and lets a test call it with plain values.
 * Each start makes a temporary folder, gives it to the service for its data and registers its
 * removal for the end of the test. `call` builds a `Request`, hands it straight to `answer` and
 * unpacks the response.
 */
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { onTestFinished } from "vitest"
import type { Method } from "#backend/http/route.ts"
import { families } from "#backend/families.ts"
import { type Setting, startService } from "#backend/startService.ts"

const PORT = 3100

export interface TestAnswer {
  status: number
  headers: Headers
  // oxlint-disable-next-line typescript/no-explicit-any -- a test names the fields that it expects
  body: any
}

export interface TestService {
  folder: string
  /** Calls as one of our windows does. */
  call(method: Method, path: string, body?: unknown, headers?: Record<string, string>): Promise<TestAnswer>
}

/** The whole service without its process, on data of its own that go with the test. */
export async function startTestService(given: Partial<Omit<Setting, "port">> = {}): Promise<TestService> {
  const folder = mkdtempSync(join(tmpdir(), "orvel-test-"))
  const { answer, close } = await startService({
    families,
    port: PORT,
    now: () => new Date(),
    // Being set before `given` is spread, this can be replaced by a test that needs an outside
    // service, whereas `environment` comes after the spread and is merged entry by entry.
    fetch: () => Promise.reject(new Error("This test reaches nothing outside.")),
    ...given,
    environment: { ORVEL_BOITE_NOIRE: folder, ALLOWED_ORIGINS: "file://", ...given.environment },
  })
  // The service closes before its folder goes, so that it isn't still at work on files being
  // removed.
  onTestFinished(() => {
    close()
    rmSync(folder, { recursive: true, force: true })
  })
  return {
    folder,
    async call(method, path, body, headers) {
      // A form must go without a content type of ours: `Request` writes one itself, with the
      // boundary that separates the fields.
      const isRaw = body instanceof FormData || body instanceof Blob
      const response = await answer(
        new Request(`http://localhost:${PORT}${path}`, {
          method,
          headers: {
            host: `localhost:${PORT}`,
            origin: "file://",
            ...(isRaw ? {} : { "content-type": "application/json" }),
            ...headers,
          },
          body: isRaw || body === undefined ? (body as BodyInit | undefined) : JSON.stringify(body),
        }),
      )
      // The match is exact: `application/json; charset=utf-8` would come back as a Buffer, like a
      // file.
      const isJson = response.headers.get("content-type") === "application/json"
      return {
        status: response.status,
        headers: response.headers,
        body: isJson ? await response.json() : Buffer.from(await response.arrayBuffer()),
      }
    },
  }
}
