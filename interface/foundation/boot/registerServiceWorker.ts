const LOCAL_HOSTS = ["localhost", "127.0.0.1", "::1", "[::1]"]

/** Only a page served by a host has a worker; the desktop windows read theirs from the disk. */
export function canRegisterServiceWorker(): boolean {
  if (typeof window === "undefined" || typeof navigator === "undefined" || !navigator.serviceWorker)
    return false
  const { protocol, hostname } = window.location
  return /^https?:$/.test(protocol) && (window.isSecureContext || LOCAL_HOSTS.includes(hostname))
}

export async function registerServiceWorker(): Promise<ServiceWorkerRegistration | undefined> {
  if (!canRegisterServiceWorker()) return undefined
  try {
    return await navigator.serviceWorker.register("./sw.js", { scope: "./" })
  } catch (error) {
    console.warn("[PWA] Failed to register service worker:", error)
    return undefined
  }
}
