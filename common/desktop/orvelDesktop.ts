/**
 * `orvelDesktop`, the one object through which a page reaches the desktop process. Absent in a browser: pages read it
 * through `desktopApi` and fall back. Requests that fail reject with the desktop process's French sentence.
 */
export interface OrvelDesktop {
  /**
   * The type is the literal `true`, so there is no false case to test: in a browser the whole
   * object is absent, not this flag.
   */
  readonly isDesktop: true
  readonly platform: string
  /**
   * Can be null even in the desktop application, so check it before building an address from it.
   */
  readonly backendPort: number | null

  /**
   * null is an answer without a folder, not an error, since a failed request rejects.
   */
  selectFolder(): Promise<string | null>
  localUser(): Promise<LocalUserInfo | null>
  /** HTML in, PDF out as Base64; empty text when there is nothing to print. */
  crPrintPdf(html: string): Promise<string>
  /**
   * Can answer `ok: false` with a `raison` as well as reject, so a caller has to handle both.
   */
  imprimerPages(demande: PrintPagesRequest): Promise<{ ok: boolean; raison: string | null }>
  openFile(demande: OpenFileRequest): Promise<string | null>
  saveFile(demande: SaveFileRequest): Promise<string | null>

  ouvrirFenetre(demande: WindowRequest): Promise<boolean>
  fermerFenetre(cle: string): Promise<boolean>
  montrerFenetre(cle: string): Promise<boolean>
  surFenetreFermee(rappel: (cle: string) => void): () => void

  mailSession(jeton: string | null): Promise<void>
  mailAccounts(): Promise<EmailAccountSummary[]>
  mailConnect(fournisseur: MailProvider): Promise<MailConnectResult>
  mailDisconnect(fournisseur: MailProvider): Promise<{ success: boolean; error?: string }>

  readonly livraison: { livrer(demande: DeliveryRequest): Promise<DeliveryResult> }

  readonly apercu: {
    selectionnerEtAutoriserRacine(projectId: string): Promise<string | null>
    synchroniser(projectId: string, jeton: string | null): Promise<DisplayableFolder[]>
    lister(demande: FolderListingRequest): Promise<FolderListing>
    lireDocument(demande: ProjectFileRequest): Promise<ProjectDocumentBytes>
    ouvrirDansApplication(demande: ProjectFileRequest): Promise<{ ouvert: true; chemin: string }>
    deposer(demande: { projectId: string; dossier: string; fichiers?: File[] }): Promise<DepositResult>
    demarrer(demande: PreviewRequest): Promise<PreviewStart>
    liberer(bail: PreviewLease): Promise<void>
    /**
     * The callback gets a notice about any preview the process reports on. A page finds its own by
     * looking for its lease in `baux`.
     */
    surPanne(rappel: (avis: PreviewFailureNotice) => void): () => void
    surRenouvellement(rappel: (avis: PreviewRenewalNotice) => void): () => void
  }

  readonly miseAJour: {
    etat(): Promise<UpdateState>
    rechercher(): Promise<UpdateState>
    installer(): Promise<{ ok: boolean; raison?: string; etat: UpdateState }>
    surEtat(rappel: (etat: UpdateState) => void): () => void
  }

  /**
   * Both answer a plain number at once, without a promise, unlike the requests around them.
   */
  readonly zoom: { lire(): number; regler(facteur: number): number }
  /** Where a dropped, pasted or picked file lies on the disk; null for a file made by the page. */
  getPathForFile(fichier: File): Promise<string | null>
}

export interface LocalUserInfo {
  username: string
  hostname: string
}

export interface SaveFileRequest {
  base64Data: string
  fileName?: string
  dialogTitle?: string
  mimeType?: string
}

export interface OpenFileRequest {
  fileName: string
  base64Data: string
}

export interface WindowRequest {
  cle: string
  hash: string
  titre?: string
}

export interface PrintPagesRequest {
  titre?: string
  pages: { src: string; paysage: boolean }[]
}

export type MailProvider = "gmail" | "gmail-agent" | "outlook"

/**
 * `id` has the same type as `provider`, so it can't tell two accounts of one provider apart.
 */
export interface EmailAccountSummary {
  id: MailProvider
  provider: MailProvider
  address: string
  displayName: string
  createdAt: number
  updatedAt: number
}

/**
 * The type doesn't tie the optional fields to `success`: check `account` before reading it, even
 * after a success.
 */
export interface MailConnectResult {
  success: boolean
  account?: { id: MailProvider; provider: MailProvider; address: string }
  error?: string
}

export interface DisplayableFolder {
  chemin: string
  etat: "authorized" | "reauthorization-required"
}

export interface ProjectFileRequest {
  projectId: string
  filePath: string
}

export interface FolderListingRequest {
  projectId: string
  racine: string
  profondeur?: number
  depuis?: number
}

/**
 * Narrow on `type` first, as a "fichier" has no `enfants`. The type lets a folder have empty
 * `enfants` with `aDesEnfants` true, so an empty list alone doesn't prove that the folder is
 * empty.
 */
export type FolderEntry =
  | { nom: string; chemin: string; type: "dossier"; enfants: FolderEntry[]; aDesEnfants: boolean }
  | { nom: string; chemin: string; type: "fichier" }

/**
 * A listing can be partial: unless `complet` is true, an entry that is missing here may still
 * exist on the disk.
 */
export interface FolderListing {
  racine: string
  entrees: FolderEntry[]
  complet: boolean
  lacunes: string[]
  suite: number | null
}

export interface ProjectDocumentBytes {
  octets: Uint8Array
  taille: number
  nom: string
}

/**
 * There is no overall success flag. One gesture can fill `deposes` and `refuses` and count files
 * in `sansChemin` at once, so a page has to look at all three.
 */
export interface DepositResult {
  dossier: string
  deposes: { nom: string; chemin: string }[]
  refuses: { nom: string; raison: string }[]
  /** Files of the gesture that had no place on the disk. */
  sansChemin: number
}

export interface PreviewRequest extends ProjectFileRequest {
  panneau: string
}
/** Opaque to pages: received with a preview, handed back to `liberer`. */
export type PreviewLease = string

/**
 * `url` and `bail` are nullable apart from each other: a start without an address can still carry
 * a lease that has to go back to `liberer`.
 */
export interface PreviewStart {
  url: string | null
  bail: PreviewLease | null
  obsolete: boolean
}

export interface PreviewFailureNotice {
  projectId: string
  fichier: string
  url: string
  /**
   * A list, because one notice can concern several leases on the same file.
   */
  baux: PreviewLease[]
  raison: string
}

export interface PreviewRenewalNotice {
  projectId: string
  fichier: string
  url: string
  baux: PreviewLease[]
}

export interface DeliveryRequest {
  projectId: string
  deliverableId: string
  /** One-time selection token of an earlier answer. */
  jeton?: string
  jetonAuth: string
}

/**
 * Switch on `etat` before reading the rest. The two selection states carry `racines`: the page
 * shows each `libelle`, then repeats the request with the chosen root's `jeton`. "recu-refuse"
 * also has a `chemin` and `sha256`, so their presence doesn't mean "livre".
 */
export type DeliveryResult =
  | { etat: "livre"; chemin: string; octets: number; sha256: string; nom: string; collision?: NameCollision }
  | { etat: "selection-required"; racines: DeliveryRoot[] }
  | { etat: "selection-perimee"; raison: string; racines: DeliveryRoot[] }
  | { etat: "recu-refuse"; raison: string; chemin: string; sha256: string }
  | { etat: "echec" | "aucune-racine-approuvee" | "non-publiable" | "trop-volumineux"; raison: string }

/** Another file held the document's name, and was left as it is. */
export interface NameCollision {
  existant: string
  ecritSous: string
}

/**
 * `jeton` serves for one request, so don't keep it for later deliveries; take a new one from the
 * next answer.
 */
export interface DeliveryRoot {
  jeton: string
  libelle: string
}

export type UpdatePhase =
  | "inactif"
  | "recherche"
  | "a-jour"
  | "telechargement"
  | "preparation"
  | "pret"
  | "installation"
  | "erreur"
  | "indisponible"

/**
 * A flat record, not a union by `phase`: the compiler doesn't link a phase to the nullable fields,
 * so each needs its own null check.
 */
export interface UpdateState {
  phase: UpdatePhase
  versionInstallee: string
  versionDisponible: string | null
  pourcentage: number | null
  obligatoire: boolean
  erreur: string | null
  verifieLe: string | null
  raison?: "non-empaquete" | "moteur-absent" | "non-arme"
}
