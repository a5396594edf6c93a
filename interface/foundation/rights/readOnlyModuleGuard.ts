import { moduleForApiPath, type ApiModule } from "#common/rights/moduleForApiPath.ts"
import { READ_ONLY_CODE, READ_ONLY_REFUSAL } from "#common/rights/rights.ts"

/** How many zones of this window show each module read-only. */
const holds = new Map<ApiModule, number>()

/** Refuses this window's writes to the module until the returned function is called. */
export function holdReadOnlyModule(module: ApiModule): () => void {
  holds.set(module, (holds.get(module) ?? 0) + 1)
  let held = true
  return () => {
    if (!held) return
    held = false
    const left = holds.get(module)! - 1
    if (left) holds.set(module, left)
    else holds.delete(module)
  }
}

/** The refusal of a write to a module held read-only; nothing for a request that may go on. */
export function readOnlyModuleGuard(input: RequestInfo | URL, init?: RequestInit): Response | undefined {
  const request = input instanceof Request ? input : undefined
  const method = (init?.method ?? request?.method ?? "GET").toUpperCase()
  if (holds.size === 0 || method === "GET" || method === "HEAD") return undefined
  const module = moduleForApiPath(request?.url ?? String(input))
  if (!module || !holds.has(module)) return undefined
  return Response.json({ error: READ_ONLY_REFUSAL, code: READ_ONLY_CODE }, { status: 403 })
}
