/*
 * Builds the demonstration site in three steps: the working folder on disk, then the project with
 * its lots and conversations in one transaction, then the deliverables. The same `day` function
 * goes through all of them, so their dates agree with one another.
 */
import { join } from "node:path"
import { addDays } from "#common/calendar/isoDate.ts"
import { parisDay } from "#common/calendar/parisDay.ts"
import { addDemoConversations } from "#backend/conversation/addDemoConversations.ts"
import { addDemoDeliverables } from "#backend/deliverables/addDemoDeliverables.ts"
import { addDemoLots } from "#backend/projects/addDemoLots.ts"
import { createProject } from "#backend/projects/projectTable.ts"
import type { DemoSite } from "./demoSite.ts"
import { writeDemoFolder } from "./folder/writeDemoFolder.ts"

/** Fills an empty database with one site under way. Each family adds its own records, in the last lines. */
export async function fillDemoSite({
  records,
  files,
  now,
  folder,
}: Pick<DemoSite, "records" | "files"> & { now(): Date; folder: string }): Promise<void> {
  // Days are counted from the current day in Paris, negative ones in the past: `day(-240)` is the
  // start of the works.
  const day = (fromToday: number) => addDays(parisDay(now()), fromToday)
  const workingFolder = join(folder, "Chantier Les Tilleuls")
  await writeDemoFolder(workingFolder, day)
  // The callback is synchronous, so what has to be awaited stays outside: the folder before it,
  // the documents after it.
  const site = records.transaction(() => {
    const project = createProject(records, {
      name: "Résidence Les Tilleuls",
      address: "14 rue des Tanneurs, 37000 Tours",
      phase: "Exécution des travaux",
      posture: "MOE",
      workingFolders: [workingFolder],
      sheet: { typologie: "LOGEMENT_COLLECTIF", dateDemarrage: day(-240) },
    })
    const site: DemoSite = { project, records, files, day }
    addDemoLots(site)
    addDemoConversations(site)
    return site
  })
  // Writing the documents is asynchronous and needs the project's id, so it comes once the
  // transaction has returned the site.
  await addDemoDeliverables(site)
}
