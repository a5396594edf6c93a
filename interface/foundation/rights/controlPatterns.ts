import type { Permission } from "#common/rights/rights.ts"

/** What a control is for, told from its label: the screens mark only the few controls whose label misleads. */

/** The end of a word. JavaScript's own boundary takes an accented letter for one: « Détail » would end after its D. */
const WORD_END = "(?![\\p{L}\\p{N}_])"
const WORD_START = "(?<![\\p{L}\\p{N}_])"

/** Gestures that only read, which a read-only module leaves usable. */
export const READ_GESTURE_LABELS = new RegExp(
  `^(?:[←‹×✕]|(?:${[
    "voir|ouvrir|afficher|consulter|lire|relire|aperçu|apercu|détail|detail|historique|vue|légende|legende|aide",
    "réessayer|reessayer|recharger",
    "masquer|fermer|retour|précédent|precedent|suivant|annuler",
    "déplier|deplier|replier|tout (?:voir|afficher|déplier|deplier|replier)|plus|moins",
    "exporter|excel|rao|pdf|télécharger|telecharger|imprimer|copier",
    "filtrer|trier|rechercher|chercher",
    "zoom|agrandir|réduire|reduire|plein écran",
    "aujourd[’']hui|semaine|mois|jour",
  ].join("|")})${WORD_END})`,
  "iu",
)

/** The permission that a control needs; the first row that matches decides. */
export const PERMISSION_LABEL_PATTERNS: readonly (readonly [Permission, RegExp])[] = [
  [
    "DIFFUSER",
    /^(diffuser|renvoyer (le|la|aux)|envoyer (le |la |aux |au )?(cr|pv|compte rendu|board|certificat|situation|mise en demeure|dgd)|prévenir|prevenir|envoyer par (mail|courriel)|partager)/iu,
  ],
  [
    "LANCER_SIGNATURE",
    /signature électronique|signature electronique|yousign|^signer électroniquement|^lancer la signature/iu,
  ],
  [
    "VALIDER_FINANCIER",
    /^(marquer (comme )?sign|valider (l’|l'|le |la )?(avenant|dgd|marché|marche|décompte|decompte)|déposer le marché|deposer le marche|reporter (le marché|au marché))/iu,
  ],
  [
    "SUPPRIMER_CHANTIER",
    /(archiver|supprimer|restaurer) (le |ce )?(chantier|projet)|^archiver l[’']opération/iu,
  ],
]

/** Fields that choose what is shown, told from their names. */
export const READ_FIELD_NAMES = new RegExp(
  `recherch|filtr|trier|période|periode|afficher|chantier|opération|operation|${WORD_START}(?:tri|mois|phase|vue)${WORD_END}`,
  "iu",
)

/** Where every control stays usable in a read-only module, unless it is marked `data-edition`. */
export const READ_OK_ZONES =
  '[data-lecture-ok], .op-select, nav, [role="tablist"], [role="tab"], .tab, .tabs, [data-testid="zone-module-bandeau"]'
