import { mkdir, writeFile } from "node:fs/promises"
import type { DesktopRuntime } from "#runtime/desktopRuntime.ts"
import { preparerOuverture } from "./ouvertureDocument.ts"

/** Opens a copy of a page's document with the system; answers the copy's path, null when it did not open. */
export async function openFile(runtime: DesktopRuntime, request: unknown): Promise<string | null> {
  const opening = preparerOuverture(request, runtime.application.folder("temporary"))
  if ("refus" in opening) {
    console.warn(`[openFile] refusé : ${opening.refus}`)
    return null
  }
  const { dossier, cible, octets } = opening
  await mkdir(dossier, { mode: 0o700 })
  await writeFile(cible, octets, { mode: 0o600, flag: "wx" })
  const failure = await runtime.system.openPath(cible)
  return failure === "" ? cible : null
}
