/*
 * Gives a demo project its fixed list of building lots, each created under the id of that project.
 */
import type { DemoSite } from "#backend/demo/demoSite.ts"
import { lots } from "./projectTable.ts"

/**
 * One company holds both 04 and 06, and lot 10 has none: the board of companies lists the first
 * once and passes over the second.
 */
const LOTS: [num: string, designation: string, entrepriseNom: string | null][] = [
  ["01", "Terrassement – VRD", "Ligérienne de Terrassement"],
  ["02", "Gros œuvre", "Bâtisseurs du Val"],
  ["03", "Charpente – couverture – étanchéité", "Toitures Rabelais"],
  ["04", "Menuiseries extérieures", "Menuiserie Chambord"],
  ["05", "Cloisons – doublages – faux plafonds", "Plâtrerie du Cher"],
  ["06", "Menuiseries intérieures", "Menuiserie Chambord"],
  ["07", "Plomberie – chauffage – ventilation", "Thermique de l’Indre"],
  ["08", "Électricité courants forts et faibles", "Électricité Touraine"],
  ["09", "Revêtements de sols – faïences", "Sols et Faïences 37"],
  ["10", "Peinture", null],
]

export function addDemoLots({ records, project }: DemoSite): void {
  // Existing lots are not looked up, so a second call would add the list again.
  for (const [num, designation, entrepriseNom] of LOTS)
    records.create(lots, { num, designation, entrepriseNom }, { project: project.id })
}
