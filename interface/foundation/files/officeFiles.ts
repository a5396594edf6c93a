import type { FolderEntry, OrvelDesktop } from "#common/desktop/orvelDesktop.ts"

export function collectOfficeFiles(entries: readonly FolderEntry[]): string[] {
  return entries.flatMap((entry) => {
    if (entry.type === "dossier") return collectOfficeFiles(entry.enfants)
    return /\.(?:docx|xlsx|pptx)$/i.test(entry.nom) ? [entry.chemin] : []
  })
}

/** Every Office file under the roots. What follows them must not work from a part of them: a gap is a failure. */
export async function inventoryOfficeFiles(
  list: OrvelDesktop["apercu"]["lister"],
  projectId: string,
  roots: readonly string[],
): Promise<string[]> {
  const files: string[] = []
  for (const root of roots) {
    const { complet, lacunes, entrees } = await list({ projectId, racine: root })
    if (!complet)
      throw new Error(`Inventaire incomplet sous ${root} : ${lacunes?.join(" ; ") || "cause inconnue"}`)
    if (!Array.isArray(entrees)) throw new Error(`Inventaire illisible sous ${root} : aucune liste d’entrées`)
    files.push(...collectOfficeFiles(entrees))
  }
  return files
}
