/*
 * Fills one named cache with the precache list at installation, deletes the origin's other caches
 * at activation, and then asks `strategyFor` how to answer each fetch. The handlers share nothing
 * but `CACHE_NAME`, so a changed name is what makes the next activation drop the previous cache.
 */
import { CACHE_NAME, PRECACHE_URLS, strategyFor } from "./pageCache.ts"

// The web mode's service worker: it keeps the shell of the application, never its data.

interface LastingEvent extends Event {
  waitUntil(work: Promise<unknown>): void
}

interface FetchEvent extends LastingEvent {
  request: Request
  respondWith(response: Promise<Response>): void
}

interface WorkerScope {
  location: Location
  clients: { claim(): Promise<void> }
  skipWaiting(): Promise<void>
  addEventListener(type: "install" | "activate", listener: (event: LastingEvent) => void): void
  addEventListener(type: "fetch", listener: (event: FetchEvent) => void): void
}

const worker = globalThis as unknown as WorkerScope

worker.addEventListener("install", (event) => {
  // `addAll` rejects when one URL cannot be loaded, which fails the installation, so `skipWaiting`
  // is reached only with a full cache.
  event.waitUntil(
    caches
      .open(CACHE_NAME)
      .then((cache) => cache.addAll(PRECACHE_URLS))
      .then(() => worker.skipWaiting()),
  )
})

async function deleteOlderCaches(): Promise<void> {
  const names = await caches.keys()
  await Promise.all(names.filter((name) => name !== CACHE_NAME).map((name) => caches.delete(name)))
}

worker.addEventListener("activate", (event) => {
  // Pages are claimed only after the deletions have succeeded.
  event.waitUntil(deleteOlderCaches().then(() => worker.clients.claim()))
})

worker.addEventListener("fetch", (event) => {
  const strategy = strategyFor(event.request, worker.location.origin)
  // Returning without `respondWith` leaves the request to the browser's own handling.
  if (!strategy) return
  event.respondWith(
    caches
      .open(CACHE_NAME)
      .then((cache) => strategy(event.request, { cache, fetch: (request) => fetch(request) })),
  )
})
