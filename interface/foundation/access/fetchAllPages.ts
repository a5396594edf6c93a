import { authFetch } from "./authFetch.ts"
import { backendBaseUrl } from "./backendBaseUrl.ts"
import { jsonOrThrow } from "./httpErrors.ts"

const PAGE_SIZE = 100
const MAX_PAGES = 20

export interface PagedList<Item> {
  items: Item[]
  /** False when the reading stopped while the server still announced more. */
  complet: boolean
  total: number
}

type Page = { pagination?: { total?: number; hasMore?: boolean } } & Record<string, unknown>

/** Reads a paged list of the backend to its end; `key` names the items in each page. */
export async function fetchAllPages<Item>(path: string, key: string): Promise<PagedList<Item>> {
  const items: Item[] = []
  let total = 0
  for (let number = 1; number <= MAX_PAGES; number++) {
    const separator = path.includes("?") ? "&" : "?"
    const address = `${backendBaseUrl}${path}${separator}page=${number}&limit=${PAGE_SIZE}`
    const page = await jsonOrThrow<Page>(await authFetch(address))
    const read = page[key]
    if (!Array.isArray(read)) throw new Error(`réponse inattendue : « ${key} » absent ou non-tableau`)
    items.push(...(read as Item[]))
    const { pagination } = page
    total = pagination?.total ?? items.length
    const hasMore = pagination?.hasMore ?? total > items.length
    if (!pagination || !hasMore || read.length === 0) return { items, complet: true, total }
  }
  return { items, complet: false, total }
}
