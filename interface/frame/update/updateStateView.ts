/*
 * Translates the state of the desktop update into French texts, progress and at most one action,
 * as a pure function without side effects. Checks run from the outside in: browser or desktop,
 * then state known or not, then one case per phase. Failures pass through `failureTexts`, which
 * sorts raw error messages into families. UpdateEntry hands the result to both the sider button
 * and the dialog.
 */
import type { UpdateState } from "#common/desktop/orvelDesktop.ts"

export type UpdateGesture = "rechercher" | "installer"

/** What the user reads of the application's update, and the one thing there is to do. */
export interface UpdateView {
  /** The text of the sider's entry. */
  entree: string
  texte: string
  note?: string
  progression?: number
  enCours?: boolean
  /** Asks for the user's attention. */
  accent?: boolean
  action?: { geste: UpdateGesture; libelle: string }
}

/**
 * `as const` keeps `geste` a literal; widened to string, it would no longer fit UpdateGesture.
 */
const SEARCH = { geste: "rechercher", libelle: "Rechercher une mise à jour" } as const
const RETRY = { geste: "rechercher", libelle: "Réessayer" } as const
const INSTALL = { geste: "installer", libelle: "Redémarrer et installer" } as const

const MANDATORY = "Cette mise à jour est obligatoire."
const RESTART =
  "Orvel va se fermer, installer la nouvelle version puis redémarrer. Ce qui est enregistré est conservé ; une saisie en cours non enregistrée peut être perdue. Sinon, elle s’installera à la prochaine fermeture de Orvel."

const DEFAULT_ENTRY = "Mise à jour"

/** `state` is null until the desktop process has answered; `site` is where the application is downloaded from. */
export function updateStateView(state: UpdateState | null, bureau: boolean, site: string): UpdateView {
  // Tested before the null state: in a browser both may hold, and the user must read where to
  // update rather than a waiting text.
  if (!bureau)
    return plain(
      "La mise à jour se fait dans l’application Orvel installée sur votre ordinateur, pas depuis le navigateur.",
    )
  if (!state) return { ...plain("Lecture de l’état de la mise à jour…"), enCours: true }

  const { versionInstallee: installed, obligatoire, pourcentage, erreur } = state
  // Fits the sentences below when the number is unknown: « La version nouvelle est prête… ».
  const available = state.versionDisponible || "nouvelle"
  // Used only while downloading and when ready; the other phases do not mention the obligation.
  const mandatory = obligatoire ? MANDATORY : undefined
  switch (state.phase) {
    case "indisponible":
      // The two reasons tested here return without an action; any other reason falls through to
      // the view that offers a retry.
      if (state.raison === "non-empaquete")
        return plain(
          `Version de développement (${installed}) : la mise à jour n’est possible que dans l’application installée.`,
        )
      if (state.raison === "moteur-absent")
        return plain(
          `La mise à jour n’est pas disponible sur ce poste (version ${installed}). Réinstallez Orvel depuis ${site} pour la retrouver.`,
        )
      return {
        ...plain(`La recherche de mise à jour n’est pas encore prête (version ${installed}).`),
        action: RETRY,
      }
    case "recherche":
      return { ...plain("Recherche d’une mise à jour…"), enCours: true }
    case "a-jour":
      return { ...plain(`Orvel est à jour (version ${installed}).`), action: SEARCH }
    case "telechargement": {
      // A percentage not yet known counts as 0, so the entry reads « Mise à jour · 0 % » and the
      // dialog draws an empty bar.
      const progression = pourcentage ?? 0
      return {
        entree: `Mise à jour · ${progression} %`,
        texte: `La version ${available} se télécharge (${progression} %). Vous pouvez continuer à travailler.`,
        note: mandatory,
        progression,
        enCours: true,
      }
    }
    case "preparation":
      return {
        entree: "Préparation de la mise à jour",
        texte: `La version ${available} est téléchargée. Orvel prépare son installation.`,
        note: "Vous pouvez continuer à travailler.",
        enCours: true,
      }
    case "installation":
      return {
        entree: "Installation en cours",
        texte: "Orvel prépare son redémarrage pour installer la mise à jour.",
        enCours: true,
      }
    case "pret":
      // The entry borrows the label of the install action, yet clicking it only opens the dialog,
      // where the action itself stands. `filter(Boolean)` drops the missing obligation, leaving
      // the restart warning alone without a leading space. A progression of 100 makes the dialog
      // omit its bar.
      return {
        entree: INSTALL.libelle,
        texte: `La version ${available} est prête à être installée (version actuelle : ${installed}).`,
        note: [mandatory, RESTART].filter(Boolean).join(" "),
        progression: 100,
        accent: true,
        action: INSTALL,
      }
    case "erreur":
      // A missing error becomes an empty text, which matches no pattern and so gets the general
      // message.
      return { entree: DEFAULT_ENTRY, ...failureTexts(erreur ?? "", site), action: RETRY }
    // Covers the idle phase, and any phase not listed above, with the installed version and a
    // search.
    default:
      return { ...plain(`Version ${installed} installée.`), action: SEARCH }
  }
}

/**
 * Base for the views whose sider entry keeps its default name; callers spread it to add an action
 * or `enCours`.
 */
function plain(texte: string): UpdateView {
  return { entree: DEFAULT_ENTRY, texte }
}

/**
 * The first matching family wins, so the order counts: a message holding both ENOSPC and «
 * préparation de la mise à jour » is told as a lack of disk space, the cause the user can act on.
 */
function failureTexts(error: string, site: string): Pick<UpdateView, "texte" | "note"> {
  if (/ENOSPC|no space left|(not enough|insufficient).*space/i.test(error))
    return {
      texte: "L’espace disque est insuffisant pour préparer la mise à jour.",
      note: "Libérez de l’espace sur votre ordinateur, puis réessayez.",
    }
  // Matches French wording inside the error message, so rewording those messages where they are
  // produced would send them to the general text.
  if (/préparation de la mise à jour|redémarrage pour installer/i.test(error))
    return {
      texte: "L’installation de la mise à jour n’a pas abouti.",
      note: "Réessayez. Si cela persiste, fermez puis rouvrez Orvel.",
    }
  const isNetwork =
    /ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ETIMEDOUT|ENETUNREACH|net::ERR_|socket hang up|getaddrinfo|timed? ?out/i
  // The last alternative accepts « timeout », « time out » and « timed out » alike, in any case.
  if (isNetwork.test(error))
    return {
      texte: "Orvel n’a pas pu joindre le serveur des mises à jour.",
      note: "Vérifiez la connexion, puis réessayez.",
    }
  return {
    texte: "La recherche de mise à jour n’a pas abouti.",
    note: `Réessayez dans un moment. Si cela persiste, réinstallez Orvel depuis ${site}.`,
  }
}
