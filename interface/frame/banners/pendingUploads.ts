/** Tells how many files are on this computer only. */
export function pendingUploadsText(count: number): string {
  const isSeveral = count > 1
  const files = isSeveral
    ? `${count} fichiers sont seulement sur ce poste`
    : "Un fichier est seulement sur ce poste"
  const sight = isSeveral ? "les voient" : "le voient"
  return `${files}, en attente d’envoi à l’espace du cabinet : ni un autre poste ni le téléphone ne ${sight} encore. L’envoi reprend seul quand le serveur répond.`
}
