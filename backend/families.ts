/**
 * Everything that the service answers, one folder a subject. To add one (`projects/` is the example):
 *
 *  1. `common/<subject>/` holds the types of what travels.
 *  2. `<subject>/…Table.ts` names each kind of record: `export const notes = recordTable<Note>("note")`.
 *  3. `<subject>/family.ts` lists its addresses and tables, and joins the list below.
 *  4. `<subject>/routes.ts` exports `routes`: `get`, `post`, `put`, `patch` or `remove(path, { body, query, answer })`.
 *  5. Whose rights decide: the project of `/api/operation/:operation/…`, else that of the record that the first
 *     parameter names (`owner: notes`), else `project`. The module is known by the address; `permission` adds to it.
 *  6. `answer` runs in one transaction. It returns what to send, or throws a `Refusal` that undoes all. What must wait
 *     for the network is an `answerLater`, or a job that `jobs.start` runs once at a time.
 *  7. Records created with a `project` are deleted with it, and a file of `files.save` with the last record that holds it.
 *     A creation that carries a `clientKey` is done once, whatever the route.
 *  8. Tests call the whole service through `startTestService`; `add…` functions fill the site of `demo/`.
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
