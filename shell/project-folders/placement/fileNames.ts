import { parse } from "node:path"

const NOM_MAX = 180
const CARACTERES_INTERDITS = '<>:"|?*'
/** Devices, whatever follows the first dot; Windows reads the small raised digits as digits. */
const RESERVES_WINDOWS = /^(CON|PRN|AUX|NUL|(COM|LPT)[1-9¹²³]) *$/

/**
 * Why a name chosen outside is refused, null when it names a file on every system: project folders are shared between
 * them. A changed name would surprise the user; a refused one can be corrected.
 */
export function nomAcceptable(nom: unknown): string | null {
  if (typeof nom !== "string") return "nom absent"
  if (nom === "" || nom.length > NOM_MAX) return "nom vide ou trop long"
  const isForbidden = (character: string) => character < " " || CARACTERES_INTERDITS.includes(character)
  if ([...nom].some(isForbidden)) return "nom contenant un caractère réservé"
  if (/[/\\]/.test(nom)) return "nom contenant un séparateur de chemin"
  if (nom === "." || nom === "..") return "nom réservé"
  if (/[. ]$/.test(nom)) return "nom se terminant par un point ou une espace"
  const device = nom.split(".")[0]!.toUpperCase()
  return RESERVES_WINDOWS.test(device) ? `nom réservé par Windows (${device.trimEnd()})` : null
}

/** "Recap.xlsx" marked "2" is "Recap (2).xlsx". */
export function markName(nom: string, mark: string): string {
  const { name, ext } = parse(nom)
  return `${name} (${mark})${ext}`
}

export function nomVariante(nom: string, n: number): string {
  return markName(nom, n === 1 ? "Orvel" : `Orvel ${n}`)
}
