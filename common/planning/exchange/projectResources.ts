import { lotKey } from "../lots.ts"
import type { PlanningLot } from "../planning.ts"
import type { XmlFields } from "./xmlFields.ts"

export interface LotAssignments {
  /** Lot of each task, by the task's UID in the file. */
  lotDe: Map<string, string>
  /** Names of the resources that match no lot. */
  sansLot: string[]
  aucuneRessource: boolean
}

/** Resources stand for lots; the first assignment of a task to a lot wins. */
export function readLotAssignments(project: XmlFields, lots: readonly PlanningLot[]): LotAssignments {
  const resources = project
    .one("Resources")
    .all("Resource")
    .map((resource) => ({ uid: resource.one("UID").texte, nom: resource.one("Name").texte, resource }))
    .filter(({ uid, nom }) => uid !== "0" && nom !== "")
  const matched = new Map<string, string>()
  const sansLot: string[] = []
  for (const { uid, nom, resource } of resources) {
    const lot = matchingLot(resource.one("Initials").texte, nom, lots)
    if (lot) matched.set(uid, lot.id)
    else sansLot.push(nom)
  }

  const lotDe = new Map<string, string>()
  for (const assignment of project.one("Assignments").all("Assignment")) {
    const task = assignment.one("TaskUID").texte
    const lot = matched.get(assignment.one("ResourceUID").texte)
    if (lot && !lotDe.has(task)) lotDe.set(task, lot)
  }
  return { lotDe, sansLot, aucuneRessource: resources.length === 0 }
}

/** By the lot's number, in the initials or at the start of the name, else by its designation within the name. */
function matchingLot(initials: string, name: string, lots: readonly PlanningLot[]): PlanningLot | undefined {
  const numberInName = /^lot\s*(\d\w*)/i.exec(name)?.[1] ?? ""
  const byNumber = (number: string) => {
    const key = lotKey(number)
    return key === "" ? undefined : lots.find((lot) => lotKey(lot.num) === key)
  }
  const lowerName = name.toLowerCase()
  return (
    byNumber(initials) ??
    byNumber(numberInName) ??
    lots.find(({ designation }) => designation && lowerName.includes(designation.toLowerCase()))
  )
}
