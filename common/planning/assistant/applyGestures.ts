/*
 * Turns the gestures of one sentence into a new planning content with a summary, or into a
 * refusal. A fresh `GestureWork` applies them in order, each on the content that the one before it
 * left, so a later gesture can name a row made earlier. The operations find their rows through
 * `row`, and edits that can fail pass through `take`; either may throw a `Refusal`, which drops
 * the work as a whole. `outcome` comes last, because it leaves out rows that a later gesture
 * deleted.
 */
import { LONGEST_DURATION } from "../durations.ts"
import { duplicateShifted, repeatUnder } from "../edits/clips.ts"
import { linkPair } from "../edits/linkEdits.ts"
import { deleteTasks, patchTask } from "../edits/rowEdits.ts"
import { afterRow, placeRows } from "../edits/siblings.ts"
import {
  isLinkType,
  LONGEST_NAME,
  newTask,
  type PlanningContent,
  type PlanningEditResult,
  type PlanningLot,
  type PlanningTask,
} from "../planning.ts"
import type { RequestedDate } from "../requestedDates.ts"
import { counted, plural, quoted } from "../wording.ts"
import {
  colourFromGesture,
  constraintFromGesture,
  type GestureConstraint,
  lotFromGesture,
  wholeWithin,
} from "./gestureFields.ts"
import type { AssistantGesture, RowReference } from "./gestures.ts"

/**
 * Row numbers belong to the text as it was sent. They don't shift when a gesture inserts or
 * deletes rows, so 4 still means the same task after three insertions.
 */
export interface GestureContext {
  /** Task of a row number of the text that was sent. */
  idDuNumero: (numero: number) => string | null | undefined
  /**
   * Last choice for where a new row goes, when the sentence gives no place and has made no row
   * yet.
   */
  choisie: string | null
  lots: readonly PlanningLot[]
  /** Moves a date by working days. */
  decaler: (date: string, days: number) => string
}

export type GestureApplication =
  | {
      ok: true
      contenu: PlanningContent
      /** Rows made or changed that still exist. */
      touchees: string[]
      /**
       * Remarks on what was skipped or deleted; unlike `erreur`, they don't stop the sentence.
       */
      avertissements: string[]
      resume: string
      datesDemandees: RequestedDate[]
    }
  | { ok: false; erreur: string }

const NOT_APPLICABLE = "Cette phrase n’a pas pu s’appliquer."
const LONGEST_LAG = LONGEST_DURATION

/** Applies the gestures of one sentence, all or none. */
export function applyAssistantGestures(
  content: PlanningContent,
  gestures: readonly AssistantGesture[],
  context: GestureContext,
): GestureApplication {
  // One per call, so keys, counts and the last row made don't carry over to the next sentence.
  const work = new GestureWork(content, context)
  try {
    for (const gesture of gestures) work.apply(gesture)
  } catch (error) {
    // A refusal is an expected answer with a sentence for the user. Anything else is a programming
    // error and must not be shown as one.
    if (error instanceof Refusal) return { ok: false, erreur: error.message }
    throw error
  }
  return work.outcome()
}

/** Stops the whole sentence; never leaves this file. */
class Refusal extends Error {}

class GestureWork {
  private contenu: PlanningContent
  private readonly context: GestureContext
  /**
   * Row ids by the `cle` of the gesture that made them: filled by `made`, read by `row`. A `cle`
   * used twice means the later row.
   */
  private readonly keys = new Map<string, string>()
  /**
   * May hold ids of rows deleted since; `outcome` filters them.
   */
  private readonly touched = new Set<string>()
  private readonly remarks: string[] = []
  /**
   * Keyed by row id, so a second date for the same row replaces the first.
   */
  private readonly dates = new Map<string, RequestedDate>()
  /** After which the next row goes. */
  private lastMade: string | null = null
  private readonly counts = { ajoutees: 0, liaisons: 0, modifiees: 0, copies: 0, supprimees: 0 }

  constructor(content: PlanningContent, context: GestureContext) {
    this.contenu = content
    this.context = context
  }

  apply(gesture: AssistantGesture): void {
    switch (gesture.op) {
      case "inserer":
        return this.insert(gesture)
      case "lier":
        return this.link(gesture)
      case "delier":
        return this.unlink(gesture)
      case "modifier":
        return this.change(gesture)
      case "supprimer":
        return this.remove(gesture)
      case "dupliquer":
        return this.duplicate(gesture)
      case "repeter":
        return this.repeat(gesture)
    }
  }

  outcome(): GestureApplication {
    const exists = (id: string) => this.find(id) !== undefined
    const { ajoutees, liaisons, modifiees, copies, supprimees } = this.counts
    const done = [
      [ajoutees, `${counted(ajoutees, "ligne")} ${plural(ajoutees, "ajoutée")}`],
      [liaisons, counted(liaisons, "liaison")],
      [modifiees, `${counted(modifiees, "ligne")} ${plural(modifiees, "modifiée")}`],
      [copies, counted(copies, "copie")],
      [supprimees, `${counted(supprimees, "ligne")} ${plural(supprimees, "supprimée")}`],
    ] as const
    const summary = done.filter(([count]) => count > 0).map(([, text]) => text)
    return {
      ok: true,
      contenu: this.contenu,
      touchees: [...this.touched].filter(exists),
      avertissements: this.remarks,
      resume: summary.join(", ") || "Rien à changer.",
      datesDemandees: [...this.dates.values()].filter(({ id }) => exists(id)),
    }
  }

  private insert(gesture: AssistantGesture & { op: "inserer" }): void {
    // A blank name gets the default, while a name that isn't text makes `nameOf` refuse the
    // sentence.
    const nom = nameOf(gesture.nom) || "Nouvelle tâche"
    const under = gesture.sous == null ? null : this.row(gesture.sous, "sous laquelle placer").id
    const after = gesture.apres == null ? null : this.row(gesture.apres, "après laquelle placer").id
    const lot = lotFromGesture(gesture.lot, this.context.lots)
    // An unknown lot costs only a remark; the row is still inserted.
    if (lot === "inconnu")
      this.remarks.push(`Lot « ${gesture.lot} » inconnu : ${quoted(nom)} reste sans lot.`)
    const colour = colourFromGesture(gesture.couleur)
    const date = constraintFromGesture(gesture)
    const tache = newTask({
      nom,
      duree: wholeWithin(gesture.duree, 5, 0, LONGEST_DURATION),
      ...(lot && lot !== "inconnu" && { lotId: lot.id }),
      ...(colour && { couleur: colour }),
      ...(date && { contrainte: date.contrainte, contrainteLe: date.contrainteLe }),
    })
    // The first of these rows that still exists: one made earlier may have been deleted by the
    // same sentence. Using the last row made keeps dictated rows in their spoken order instead of
    // stacking them in reverse under the chosen one.
    const neighbour = [after, this.lastMade, this.context.choisie].find((id) => id !== null && this.find(id))
    // `sous` wins over `apres`; the latter must still name an existing row.
    const place = under === null ? afterRow(neighbour ?? null) : { dernierDe: under }
    this.contenu = placeRows(this.contenu, place, [tache])
    this.counts.ajoutees++
    this.made(tache.id, gesture.cle)
    this.ask(tache, date)
  }

  private link(gesture: AssistantGesture & { op: "lier" }): void {
    const predecesseurId = this.row(gesture.de, "prédécesseur").id
    const successeurId = this.row(gesture.vers, "successeur").id
    const isSamePair = (lien: { predecesseurId: string; successeurId: string }) =>
      lien.predecesseurId === predecesseurId && lien.successeurId === successeurId
    const isPercent = gesture.decalagePct != null
    // Spreading the present link first keeps its other fields, but type and lag are set anew: a DD
    // link dictated again without a type becomes FD. A percentage sets the lag in days to 0, so
    // the two don't both apply.
    const lien = {
      ...this.contenu.liens.find(isSamePair),
      predecesseurId,
      successeurId,
      type: isLinkType(gesture.type) ? gesture.type : ("FD" as const),
      decalage: isPercent ? 0 : lagOf(gesture.decalage),
      decalagePct: isPercent ? lagOf(gesture.decalagePct) : null,
    }
    // The old link is taken out before `linkPair`, so the pair is replaced rather than doubled.
    const others = this.contenu.liens.filter((other) => !isSamePair(other))
    this.take(linkPair({ ...this.contenu, liens: others }, lien))
    this.touched.add(successeurId)
    this.counts.liaisons++
  }

  private unlink(gesture: AssistantGesture & { op: "delier" }): void {
    const ends = [this.row(gesture.de, "prédécesseur").id, this.row(gesture.vers, "successeur").id]
    // Matches the pair in both directions: unlinking B from A also removes A>B.
    const liens = this.contenu.liens.filter(
      (lien) => !(ends.includes(lien.predecesseurId) && ends.includes(lien.successeurId)),
    )
    this.contenu = { ...this.contenu, liens }
    this.touched.add(ends[1]!)
  }

  private change(gesture: AssistantGesture & { op: "modifier" }): void {
    const tache = this.row(gesture.tache, "à modifier")
    // The name is optional here, so its type is tested before `nameOf`, which would refuse the
    // sentence for a missing one.
    const nom = typeof gesture.nom === "string" ? nameOf(gesture.nom) : ""
    const lot = lotFromGesture(gesture.lot, this.context.lots)
    const colour = colourFromGesture(gesture.couleur)
    const date = constraintFromGesture(gesture)
    // Holds only what was understood. An unreadable number keeps the task's present value, and one
    // out of range is held at the bound: 120 becomes 100 for `avancement`. A null colour means
    // removal, hence the test against undefined alone.
    const fields: Partial<PlanningTask> = {
      ...(nom && { nom }),
      ...(gesture.duree != null && { duree: wholeWithin(gesture.duree, tache.duree, 0, LONGEST_DURATION) }),
      ...(gesture.avancement != null && {
        avancement: wholeWithin(gesture.avancement, tache.avancement, 0, 100),
      }),
      ...(lot && lot !== "inconnu" && { lotId: lot.id }),
      ...(colour !== undefined && { couleur: colour }),
      ...(date && { contrainte: date.contrainte, contrainteLe: date.contrainteLe }),
    }
    if (lot === "inconnu") this.remarks.push(`Lot « ${gesture.lot} » inconnu.`)
    if (Object.keys(fields).length === 0) {
      const { nom: name, couleur, commenceLe, debutLe } = gesture
      // An unknown lot has just had its own remark, so a second one is spared when nothing else
      // was asked.
      const isLotAlone = lot === "inconnu" && !name && !couleur && !commenceLe && !debutLe
      if (!isLotAlone) {
        this.remarks.push(`${quoted(tache.nom)} : aucun changement compris, rien n’est modifié.`)
      }
      return
    }
    this.take(patchTask(this.contenu, tache.id, fields))
    this.touched.add(tache.id)
    this.counts.modifiees++
    // The merged task, so that the requested date carries the new name.
    this.ask({ ...tache, ...fields }, date)
  }

  private remove(gesture: AssistantGesture & { op: "supprimer" }): void {
    const { id, nom } = this.row(gesture.tache, "à supprimer")
    this.remarks.push(`${quoted(nom)} supprimée.`)
    this.take(deleteTasks(this.contenu, [id]))
    this.counts.supprimees++
  }

  private duplicate(gesture: AssistantGesture & { op: "dupliquer" }): void {
    const tache = this.row(gesture.tache, "à dupliquer")
    const nom = nameOf(gesture.nom) || tache.nom
    const lag = lagOf(gesture.decalage)
    const shift = (date: string) => this.context.decaler(date, lag)
    // Relies on `duplicateShifted` selecting the copy first; that row becomes the place after
    // which the next one goes.
    const [copy] = this.take(duplicateShifted(this.contenu, tache.id, nom, lag, shift))
    this.counts.copies++
    this.made(copy!, gesture.cle)
  }

  private repeat(gesture: AssistantGesture & { op: "repeter" }): void {
    const source = this.row(gesture.source, "à répéter").id
    // The gestures come from the assistant, so the declared array type doesn't hold for certain at
    // run time.
    if (!Array.isArray(gesture.vers)) throw new Refusal(NOT_APPLICABLE)
    const targets = gesture.vers.map((target) => this.row(target, "où répéter").id)
    const lag = lagOf(gesture.decalage)
    // The shift grows with the copy's number: a lag of 5 moves copy 2 by 10 working days.
    const shift = (date: string, copy: number) => this.context.decaler(date, lag * copy)
    for (const id of this.take(repeatUnder(this.contenu, source, targets, lag, shift))) this.touched.add(id)
    // Counts one copy per target, however many rows each one brought.
    this.counts.copies += targets.length
  }

  /** Takes the outcome of an edit and answers the rows that it selects. */
  private take(result: PlanningEditResult): string[] {
    if (!result.ok) throw new Refusal(result.erreur || NOT_APPLICABLE)
    this.contenu = result.contenu
    return result.selection ?? []
  }

  private made(id: string, key: string | undefined): void {
    this.touched.add(id)
    this.lastMade = id
    // Stored as text because `row` looks keys up as text, even for a `cle` given as a number.
    if (key) this.keys.set(String(key), id)
  }

  private ask({ id, nom }: PlanningTask, date: GestureConstraint | null): void {
    if (date) this.dates.set(id, { id, nom, jour: date.contrainteLe, imposee: date.imposee })
  }

  private find(id: string): PlanningTask | undefined {
    return this.contenu.taches.find((tache) => tache.id === id)
  }

  private row(reference: RowReference | null | undefined, role: string): PlanningTask {
    const text = String(reference ?? "").trim()
    const number = /^\d+$/.test(text) ? Number(text) : 0
    // Digits are tried as a row number first, then as a `cle`; other text is a `cle` only. `made`
    // stores no empty key, so an empty reference finds nothing.
    const id = (number > 0 && this.context.idDuNumero(number)) || this.keys.get(text)
    const tache = id && this.find(id)
    // Also refuses a row that had an id in the text sent but was deleted earlier in the sentence.
    if (!tache) throw new Refusal(`Je ne trouve pas la ligne${text && ` « ${text} »`} (${role}).`)
    return tache
  }
}

/** Trimmed and cut; a gesture without the name it needs stops the sentence. */
function nameOf(nom: unknown): string {
  if (typeof nom !== "string") throw new Refusal(NOT_APPLICABLE)
  return nom.trim().slice(0, LONGEST_NAME)
}

/**
 * A missing or unreadable lag is 0, and 2.6 becomes 3. The same bounds serve for days and for
 * percentages.
 */
function lagOf(value: unknown): number {
  return wholeWithin(value, 0, -LONGEST_LAG, LONGEST_LAG)
}
