/**
 * Everything that the service answers, one folder a subject. To add one (`projects/` is the example):
 *
 *  1. `common/<subject>/` holds the types of what travels.
 *  2. `<subject>/…Table.ts` names each kind of record: `export const notes = recordTable<Note>("note")`. Long lists need
 *     its `indexed` and `searched` fields, and records that are part of others its `parent`.
 *  3. `<subject>/family.ts` lists its addresses and tables, and joins the list below.
 *  4. `<subject>/routes.ts` exports `routes`: `get`, `post`, `put`, `patch` or `remove(path, { body, query, answer })`.
 *     The fields of a `patch` are `.optional()`: a `.default()` would overwrite what the page did not send.
 *  5. Whose rights decide: the project of `/api/operation/:operation/…`, else that of the record that the address names
 *     (`owner: notes` for `…/:note…`), else `project`. The module is known by the address; `permission` adds to it. A
 *     list across projects is made from `openProjects`.
 *  6. A record that the body names is read with its place, `records.get(lots, body.lotId, { project: project.id })`:
 *     one of another project is then a 404.
 *  7. `answer` runs in one transaction. It returns what to send, or throws a `Refusal` that undoes all. What must wait
 *     is an `answerLater`, which may return the function that writes, or a job that `jobs.start` runs once at a time.
 *  8. Records are deleted with their parent and their project, and a file with the last record that holds it: one sent in
 *     a form (`formFile`) or made with `files.save`. `sendFile(files.open(file))` answers it.
 *     A creation that carries a `clientKey` is done once, whatever the route.
 *  9. Tests call the whole service through `startTestService`; `add…` functions fill the site of `demo/`.
 */
import { accessFamily } from "./access/family.ts"
import { consentFamily } from "./consent/family.ts"
import { conversationFamily } from "./conversation/family.ts"
import { deliverablesFamily } from "./deliverables/family.ts"
import type { Family } from "./family.ts"
import { financialFamily } from "./financial/family.ts"
import { mailRegistryFamily } from "./mail-registry/family.ts"
import { observationFamily } from "./observation/family.ts"
import { projectsFamily } from "./projects/family.ts"
import { scheduledTasksFamily } from "./scheduled-tasks/family.ts"
import { settingsFamily } from "./settings/family.ts"
import { uploadsFamily } from "./uploads/family.ts"

export const families: Family[] = [
  accessFamily,
  consentFamily,
  conversationFamily,
  deliverablesFamily,
  financialFamily,
  mailRegistryFamily,
  observationFamily,
  projectsFamily,
  scheduledTasksFamily,
  settingsFamily,
  uploadsFamily,
]
