import type { ConstraintType, LinkType, PlanningBuilding, PlanningLot } from "../planning.ts"

/** What a planning and a project file share: the project's lots and buildings, found again by number and by name. */
export interface ProjectDirectory {
  lots: readonly PlanningLot[]
  lieux: readonly PlanningBuilding[]
}

export const MINUTES_PER_DAY = 480

export const LINK_CODES: Readonly<Record<LinkType, number>> = { FF: 0, FD: 1, DF: 2, DD: 3 }

export const CONSTRAINT_CODES: Readonly<Record<ConstraintType, number>> = {
  DPTOT: 0,
  DOIT_COMMENCER_LE: 2,
  DOIT_FINIR_LE: 3,
  DEBUT_AU_PLUS_TOT_LE: 4,
  DEBUT_AU_PLUS_TARD_LE: 5,
  FIN_AU_PLUS_TOT_LE: 6,
  FIN_AU_PLUS_TARD_LE: 7,
}

/** Units of durations and lags. */
export const FORMAT_DAYS = 7
export const FORMAT_PERCENT = 19

export const COLOUR_FIELD = { FieldID: "188744016", FieldName: "Text30", Alias: "Couleur Orvel" }
export const BUILDING_FIELD = { FieldID: "188744015", FieldName: "Text29", Alias: "Lieu Orvel" }

/** `Type` of a calendar exception. */
export const EXCEPTION_DAYS = 1
export const EXCEPTION_YEARLY_DATE = 2
/** Weekly and monthly repetitions, and yearly ones by weekday. */
export const EXCEPTION_OTHER_REPETITIONS = [3, 4, 5, 6, 7, 8]
