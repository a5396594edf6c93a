import { addDays } from "#common/calendar/isoDate.ts"
import { parisDay } from "#common/calendar/parisDay.ts"
import { addDemoLots } from "#backend/projects/addDemoLots.ts"
import { createProject, projects } from "#backend/projects/projectTable.ts"
import type { DemoSite } from "./demoSite.ts"

/** Fills an empty database with one site under way. Each family adds its own records, in the last lines. */
export function fillDemoSite({
  records,
  files,
  now,
}: Pick<DemoSite, "records" | "files"> & { now(): Date }): void {
  if (records.count(projects) > 0) return
  const day = (fromToday: number) => addDays(parisDay(now()), fromToday)
  records.transaction(() => {
    const project = createProject(records, {
      name: "Résidence Les Tilleuls",
      address: "14 rue des Tanneurs, 37000 Tours",
      phase: "Exécution des travaux",
      posture: "MOE",
      sheet: { typologie: "LOGEMENT_COLLECTIF", dateDemarrage: day(-240) },
    })
    const site: DemoSite = { project, records, files, day }
    addDemoLots(site)
  })
}
