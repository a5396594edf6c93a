import { randomBytes } from "node:crypto"
import { type RenderReference, serveReferences } from "./serveReferences.ts"

/** Serves the backend public pages as a browser shows them once their scripts have run. */
export interface ReferenceReader {
  /** Rejects when it cannot start: the backend then does without. */
  startReferenceBridge(): Promise<void>
  /** What the backend needs to reach it; empty until it has started. */
  referenceEnv(): Record<string, string>
}

export function createReferenceReader(render: RenderReference = loadAndRender): ReferenceReader {
  let credentials: Record<string, string> = {}
  let starting: Promise<void> | null = null

  async function start(): Promise<void> {
    const secret = randomBytes(32).toString("hex")
    const port = await serveReferences(secret, render)
    credentials = { ORVEL_REFERENCE_PORT: String(port), ORVEL_REFERENCE_SECRET: secret }
  }

  return {
    startReferenceBridge() {
      starting ??= start().catch((error: unknown) => {
        starting = null
        throw error
      })
      return starting
    },
    referenceEnv: () => ({ ...credentials }),
  }
}

/** Most runs never read a page. */
async function loadAndRender(url: string, signal: AbortSignal) {
  const { renderReference } = await import("./renderReference.ts")
  return renderReference(url, signal)
}
