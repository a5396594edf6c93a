/*
 * Gives the demonstration site its example deliverables: a comparison of offers, a non-conformity
 * report, a letter and a checklist. The list is built from the site's `day` function, so the dates
 * in the texts move with the day the site is filled. The drafts then go through `publishDraft`,
 * which stores a file and a record for each of them. The project must exist beforehand, as the
 * records are kept under its id.
 */
import type { DeliverableStatus } from "#common/deliverables/deliverable.ts"
import { formatShortDate } from "#common/calendar/formatShortDate.ts"
import type { DemoSite } from "#backend/demo/demoSite.ts"
import type { Draft } from "./draft.ts"
import { publishDraft } from "./publishDraft.ts"

export async function addDemoDeliverables(site: DemoSite): Promise<void> {
  // Awaiting inside the loop publishes the drafts in the order of the list. The status is passed
  // on because `publishDraft` would otherwise take "final" for the letter and the checklist too.
  for (const [status, draft] of draftsOf(site))
    await publishDraft(site, draft, { project: site.project.id, conversationId: null, runId: null, status })
}

/**
 * The examples must stay consistent when one is edited. The three amounts fit one estimate of
 * about 98 000: 96 400 is 2 % below it, 103 900 is 6 % above and 88 150 is 10 % below. Likewise
 * the 15 cm asked for in the non-conformity come back in the checklist.
 */
function draftsOf({ day }: DemoSite): [DeliverableStatus, Draft][] {
  return [
    [
      "final",
      {
        kind: "workbook",
        title: "Comparatif des offres – Lot 10 Peinture",
        sheets: [
          {
            name: "Comparatif",
            rows: [
              ["Entreprise", "Montant HT", "Écart à l’estimation", "Délai", "Observation"],
              ["Peintures de Loire", 96_400, "– 2 %", "9 semaines", "Offre conforme"],
              ["Atelier Ravalement 37", 103_900, "+ 6 %", "8 semaines", "Variante sans impression chiffrée"],
              ["Décors Balzac", 88_150, "– 10 %", "12 semaines", "Prix du nettoyage à confirmer"],
            ],
          },
        ],
      },
    ],
    [
      "final",
      {
        kind: "text",
        type: "NC",
        title: "Non-conformité – Relevés d’étanchéité terrasse nord",
        markdown: `## Constat

Relevés d’étanchéité mesurés à **11 cm** côté édicule le ${formatShortDate(day(-4))}, pour **15 cm** demandés.

## Exigence

CCTP lot 03, § 3.2 : hauteur minimale de 15 cm au-dessus de la protection, engravures comprises.

## Action demandée

Reprise par Toitures Rabelais avant la mise en eau du ${formatShortDate(day(10))}.
`,
      },
    ],
    [
      "review",
      {
        kind: "text",
        type: "COURRIER",
        title: "Relance signature – Avenant ligne de vie",
        markdown: `Madame, Monsieur,

L’avenant n° 1 du lot 03, relatif à l’ajout d’une ligne de vie en toiture pour **6 420 € HT**, attend votre signature. Les travaux correspondants commencent le ${formatShortDate(day(12))} : merci de nous le retourner signé avant le ${formatShortDate(day(5))}.

Nous restons à votre disposition pour toute précision.
`,
      },
    ],
    [
      "draft",
      {
        kind: "text",
        type: "CHECKLIST",
        title: "Points à contrôler avant la mise en eau",
        markdown: `- [x] Entrées d’eaux pluviales dégagées
- [ ] Relevés repris à 15 cm côté édicule
- [ ] Équerres de renfort dans les angles rentrants
- [ ] Trop-pleins ouverts
- [ ] Logements du R+3 prévenus
`,
      },
    ],
  ]
}
