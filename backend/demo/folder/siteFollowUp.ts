/*
 * Builds the papers that follow the site's progress: the sheets of contracts and amendments, and
 * the Markdown notes of a visit. Both functions receive `day`, which turns an offset in days into
 * a date, so the papers move with the demonstration instead of ageing. Negative offsets stand for
 * what is done, positive ones for what is planned.
 */
import { formatShortDate } from "#common/calendar/formatShortDate.ts"
import type { Sheet } from "#backend/deliverables/draft.ts"
import type { DemoSite } from "../demoSite.ts"

export function contractSheets(day: DemoSite["day"]): Sheet[] {
  // One date serves the seven contracts, 265 days back, well before the visit of `day(-4)`.
  const signed = formatShortDate(day(-265))
  // The first row of each sheet holds its headings. Lots are text, which keeps the zero of "02",
  // and amounts are plain numbers without a currency. The numbering goes from "05" to "07", so a
  // lot cannot be found by its position.
  return [
    {
      name: "Marchés",
      rows: [
        ["Lot", "Désignation", "Entreprise", "Montant HT", "Signé le", "Retenue de garantie"],
        ["01", "Terrassement – VRD", "Ligérienne de Terrassement", 186_400, signed, "5 %"],
        ["02", "Gros œuvre", "Bâtisseurs du Val", 1_248_000, signed, "Caution bancaire"],
        ["03", "Charpente – couverture – étanchéité", "Toitures Rabelais", 312_750, signed, "5 %"],
        ["04", "Menuiseries extérieures", "Menuiserie Chambord", 274_300, signed, "5 %"],
        [
          "05",
          "Cloisons – doublages – faux plafonds",
          "Plâtrerie du Cher",
          198_900,
          signed,
          "Caution bancaire",
        ],
        ["07", "Plomberie – chauffage – ventilation", "Thermique de l’Indre", 402_600, signed, "5 %"],
        ["08", "Électricité courants forts et faibles", "Électricité Touraine", 231_500, signed, "5 %"],
      ],
    },
    {
      name: "Avenants",
      rows: [
        ["Lot", "Objet", "Montant HT", "État"],
        ["02", "Reprise en sous-œuvre du mur mitoyen", 18_650, "Signé"],
        ["03", "Ajout d’une ligne de vie en toiture", 6_420, "En attente de signature"],
        ["04", "Vitrage retardateur d’effraction au rez-de-chaussée", 9_300, "Refusé"],
      ],
    },
  ]
}

export function meetingNotes(day: DemoSite["day"]): string {
  // The number 34 also stands in the file name that `writeDemoFolder` gives to these notes: change
  // both together.
  return `# Notes de visite n° 34 – ${formatShortDate(day(-4))}

Présents : Bâtisseurs du Val, Toitures Rabelais, Menuiserie Chambord, Électricité Touraine. Excusé : Thermique de l’Indre.

## Gros œuvre
- Voiles du R+3 coulés. Décoffrage de la cage B prévu le ${formatShortDate(day(3))}.
- Fissure au droit du linteau du logement 204 : Bâtisseurs du Val remet une fiche de réparation avant le ${formatShortDate(day(6))}.

## Toiture
- Relevés d’étanchéité de la terrasse nord mesurés à 11 cm côté édicule, pour 15 cm demandés. Toitures Rabelais reprend avant la mise en eau.
- Mise en eau fixée au ${formatShortDate(day(10))}.

## Menuiseries
- Les châssis du R+2 arrivent avec une semaine de retard ; la pose commence le ${formatShortDate(day(8))}.

## Sécurité
- Garde-corps manquant en rive de la trémie d’ascenseur : posé dans la journée.
`
}
