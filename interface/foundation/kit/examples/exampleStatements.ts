/*
 * Supplies sample lots and payment statements as plain constants. `lot` builds the lots, and the
 * statements refer to them by position in `EXAMPLE_LOTS`, so both lists share the same objects.
 * The six statements carry six different status pills, and some have a missing date or a warning,
 * to show these cases too.
 */
import type { NamedLot } from "../lots.tsx"
import type { PillValue } from "../StatusPill.tsx"

export interface ExampleStatement {
  id: string
  lot: NamedLot
  numero: number
  objet: string
  marche: number
  /**
   * A fraction, not a percentage: the samples go from 0.04 to 0.82.
   */
  cumul: number
  statut: PillValue
  /**
   * An ISO date such as "2025-03-26", or null while the statement is still awaited.
   */
  recueLe: string | null
  signal?: { texte: string; ton: string }
}

/**
 * The id derives from the number, so two lots with the same number would share an id. Without a
 * company, `entreprise` is undefined.
 */
const lot = (num: string, designation: string, entreprise?: string): NamedLot => ({
  id: `lot-${num}`,
  num,
  designation,
  entreprise,
})

/**
 * Statements pick lots by index: add new ones at the end, or the existing statements change lot.
 */
export const EXAMPLE_LOTS = [
  lot("01", "Gros œuvre", "Bâtisseurs du Val de Seine"),
  lot("02", "Charpente métallique et couverture", "Établissements Charbonnier-Delacroix & Fils"),
  lot("05", "Menuiseries extérieures", "Alu Façades Ouest"),
  lot("07", "Plâtrerie, isolation, faux plafonds"),
  lot("11", "Électricité, courants forts et faibles", "Volta Énergies"),
  lot("12", "Plomberie, chauffage, ventilation", "Thermi-Confort"),
]

export const EXAMPLE_STATEMENTS: ExampleStatement[] = [
  {
    id: "s1",
    lot: EXAMPLE_LOTS[0]!,
    numero: 9,
    objet: "Élévations du bâtiment B, planchers hauts du R+3 et acrotères",
    marche: 1_284_600,
    cumul: 0.82,
    statut: { c: "p-ok", l: "Certifiée" },
    recueLe: "2025-03-26",
  },
  {
    id: "s2",
    lot: EXAMPLE_LOTS[1]!,
    numero: 4,
    objet: "Pose de la couverture en bac acier, bâtiment A",
    marche: 412_350.5,
    cumul: 0.46,
    statut: { c: "p-warn", l: "À vérifier" },
    recueLe: "2025-03-28",
    signal: { texte: "Montant du mois supérieur au reste du marché", ton: "" },
  },
  {
    id: "s3",
    lot: EXAMPLE_LOTS[2]!,
    numero: 3,
    objet: "Châssis des logements 101 à 214",
    marche: 536_000,
    cumul: 0.31,
    statut: { c: "p-info", l: "Reçue" },
    recueLe: "2025-04-02",
    signal: { texte: "Lue partiellement : détail des postes incomplet", ton: "w" },
  },
  {
    id: "s4",
    lot: EXAMPLE_LOTS[3]!,
    numero: 1,
    objet: "Doublages du rez-de-chaussée",
    marche: 298_740,
    cumul: 0.04,
    statut: { c: "p-neutral", l: "Attendue" },
    recueLe: null,
  },
  {
    id: "s5",
    lot: EXAMPLE_LOTS[4]!,
    numero: 5,
    objet: "Colonnes montantes et tableaux d’étage",
    marche: 367_900,
    cumul: 0.38,
    statut: { c: "p-bad", l: "Refusée" },
    recueLe: "2025-03-31",
  },
  {
    id: "s6",
    lot: EXAMPLE_LOTS[5]!,
    numero: 6,
    objet: "Réseaux enterrés, chutes et alimentations des logements",
    marche: 455_120.75,
    cumul: 0.44,
    statut: { c: "p-accent", l: "Payée" },
    recueLe: "2025-03-24",
  },
]
