/*
 * Swaps `window.fetch` for a function that answers rights requests of example projects from a
 * fixed table and passes other calls to the previous fetch.
 */
import { MODULE_KEYS, PERMISSIONS, type MesDroits } from "#common/rights/rights.ts"

const modules = (level: "lecture" | "edition") =>
  Object.fromEntries(MODULE_KEYS.map((module) => [module, level]))

const RIGHTS: Record<string, MesDroits> = {
  "exemple-lecture": { modules: modules("lecture"), permissions: [], interne: false, archive: false },
  "exemple-archive": {
    modules: modules("edition"),
    permissions: [...PERMISSIONS],
    interne: true,
    archive: true,
  },
  "exemple-sans-diffusion": { modules: modules("edition"), permissions: [], interne: true, archive: false },
}

/** Answers in the backend's place for the projects of the examples, which it does not know. */
export function answerExampleRights(): void {
  const realFetch = window.fetch
  window.fetch = (input, init) => {
    // The address must end with the project id: with a query string after it, the call goes to the
    // real fetch.
    const project = /\/api\/operation\/(exemple-[a-z-]+)$/.exec(String(input))?.[1]
    return project ? Promise.resolve(Response.json({ mesDroits: RIGHTS[project] })) : realFetch(input, init)
  }
}
