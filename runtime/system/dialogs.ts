import type { NativeDialogs } from "../desktopRuntime.ts"
import { runProgram, type ProgramCall, type ProgramResult } from "./runProgram.ts"

export type Question =
  | { kind: "saveFile"; title: string; fileName: string }
  | { kind: "selectFolder"; title: string }
  | { kind: "selectFiles"; title: string; multiple: boolean }
  | {
      kind: "message"
      title: string
      text: string
      buttons: string[]
      cancelIndex: number
      isError: boolean
    }

/** What shows a question on this system: a program to run, and the reading of its answer. */
export interface DialogTool {
  ask(question: Question): ProgramCall
  /** Chosen paths; for a message the pressed button's label. Empty when the user gave up. */
  read(result: ProgramResult, question: Question): string[]
}

export function createDialogs(findTool: () => DialogTool, run = runProgram): NativeDialogs {
  async function ask(question: Question): Promise<string[]> {
    const tool = findTool()
    return tool.read(await run(tool.ask(question)), question)
  }

  return {
    saveFile: async ({ title, fileName }) => (await ask({ kind: "saveFile", title, fileName }))[0] ?? null,
    selectFolder: async ({ title }) => (await ask({ kind: "selectFolder", title }))[0] ?? null,
    selectFiles: ({ title, multiple }) => ask({ kind: "selectFiles", title, multiple }),
    async errorBox(title, text) {
      await ask({ kind: "message", title, text, buttons: ["Fermer"], cancelIndex: 0, isError: true })
    },
    async messageBox({ title, text, detail, buttons, cancelIndex }) {
      const whole = detail ? `${text}\n\n${detail}` : text
      const [pressed] = await ask({
        kind: "message",
        title,
        text: whole,
        buttons,
        cancelIndex,
        isError: false,
      })
      const index = buttons.indexOf(pressed ?? "")
      return index < 0 ? cancelIndex : index
    },
  }
}

export function outputLines(output: string): string[] {
  return output.split(/\r?\n/).filter((line) => line !== "")
}
