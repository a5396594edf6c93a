import type { DesktopApplication } from "#runtime/desktopRuntime.ts"

/**
 * Whether this process is the user's only one. To ask before anything starts or stops a server: a second instance would
 * take the first one's backend for an orphan.
 */
export async function isFirstInstance(application: DesktopApplication): Promise<boolean> {
  if (await application.takeSingleInstanceLock()) return true
  console.log("[orvel] déjà ouvert : cette seconde instance se ferme et rend la main à la première")
  application.quit()
  return false
}
