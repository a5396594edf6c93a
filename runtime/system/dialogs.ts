import type { NativeDialogs } from "../desktopRuntime.ts"
import { runProgram, type ProgramCall, type ProgramResult } from "./runProgram.ts"

export type Question =
  | { kind: "saveFile"; title: string; fileName: string }
  | { kind: "selectFolder"; title: string }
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
  /** The chosen path; for a message the pressed button's label. Null when the user gave up. */
  read(result: ProgramResult, question: Question): string | null
}

export function createDialogs(findTool: () => DialogTool, run = runProgram): NativeDialogs {
  async function ask(question: Question): Promise<string | null> {
    const tool = findTool()
    return tool.read(await run(tool.ask(question)), question)
  }

  return {
    saveFile: ({ title, fileName }) => ask({ kind: "saveFile", title, fileName }),
    selectFolder: ({ title }) => ask({ kind: "selectFolder", title }),
    async errorBox(title, text) {
      await ask({ kind: "message", title, text, buttons: ["Fermer"], cancelIndex: 0, isError: true })
    },
    async messageBox({ title, text, detail, buttons, cancelIndex }) {
      const whole = detail ? `${text}\n\n${detail}` : text
      const pressed = await ask({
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

/** What a program printed, without the end of its line. */
export function printedAnswer(output: string): string | null {
  return output.replace(/\r?\n$/, "") || null
}
