import { readFileSync, writeFileSync } from "node:fs"
import type { NativeDialogs } from "../desktopRuntime.ts"

/**
 * Dialogs without a user, for tests of the whole application: the JSON file lists their answers in order. A dialog that
 * finds no answer left is given up.
 */
export function queuedDialogs(file: string): NativeDialogs {
  function next<Answer>(otherwise: Answer): Answer {
    const [answer, ...rest] = JSON.parse(readFileSync(file, "utf8")) as Answer[]
    writeFileSync(file, JSON.stringify(rest))
    return answer ?? otherwise
  }
  return {
    saveFile: async () => next(null),
    selectFolder: async () => next(null),
    errorBox: async () => {},
    messageBox: async ({ cancelIndex }) => next(cancelIndex),
  }
}
