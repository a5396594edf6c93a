/**
 * Decides how a request for part of the page is answered, from the network or from kept copies.
 * strategyFor picks one of two strategies or none, and both fetch through fetchAndKeep, which
 * renews the cache as it goes. The cache and the network are passed in, so nothing here depends on
 * a worker.
 */
export const CACHE_NAME = "orvel-webui-v1"
export const HOST_PAGE = "./index.html"
export const PRECACHE_URLS = [
  "./",
  HOST_PAGE,
  "./manifest.webmanifest",
  "./pwa/icon-192.png",
  "./pwa/icon-512.png",
]
const NON_CACHEABLE_PATHS = ["/qr-login"]

export interface PageCache {
  match(request: Request | string): Promise<Response | undefined>
  put(request: Request, response: Response): Promise<void>
}

interface Access {
  cache: PageCache
  fetch: (request: Request) => Promise<Response>
}

type Strategy = (request: Request, access: Access) => Promise<Response>

/** How the worker answers a request; nothing for one that it leaves to the network, as every call to the service is. */
export function strategyFor(
  { method, url, mode, destination }: Pick<Request, "method" | "url" | "mode" | "destination">,
  ownOrigin: string,
): Strategy | undefined {
  const { origin, pathname } = new URL(url)
  if (method !== "GET" || origin !== ownOrigin) return undefined
  // Comes before the test of the mode, so that opening /api/health as a page is left to the
  // network too. The listed paths must match whole.
  if (pathname.startsWith("/api/") || NON_CACHEABLE_PATHS.includes(pathname)) return undefined
  if (mode === "navigate" || destination === "script" || destination === "style") return networkFirst
  return destination === "image" || destination === "font" ? staleWhileRevalidate : undefined
}

async function fetchAndKeep(request: Request, { cache, fetch }: Access): Promise<Response> {
  // A body can be read only once, hence the clone for the cache. The write is not awaited, so the
  // page does not wait for it.
  const response = await fetch(request)
  // A copy that could not be kept takes nothing from the page.
  if (response.ok) cache.put(request, response.clone()).catch(() => undefined)
  return response
}

export async function networkFirst(request: Request, access: Access): Promise<Response> {
  try {
    // Without this await, a failed fetch would reject outside the try and the kept copy would
    // never be looked for.
    return await fetchAndKeep(request, access)
  } catch {
    const kept = (await access.cache.match(request)) ?? (await access.cache.match(HOST_PAGE))
    return kept ?? Response.error()
  }
}

export async function staleWhileRevalidate(request: Request, access: Access): Promise<Response> {
  // Started before the cache is read, so a kept image is renewed even as it is shown. The catch
  // also keeps a failed renewal from going unhandled when the kept copy is returned.
  const fresh = fetchAndKeep(request, access).catch(() => Response.error())
  return (await access.cache.match(request)) ?? fresh
}
