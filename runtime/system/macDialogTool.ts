import { printedAnswer, type DialogTool, type Question } from "./dialogs.ts"

/** Texts are the script's arguments: nothing of theirs is ever read as a command. */
export const macDialogTool: DialogTool = {
  ask(question) {
    const [script, values] = macScript(question)
    const lines = ["on run argv", "activate", ...script, "end run"]
    return { program: "osascript", arguments: [...lines.flatMap((line) => ["-e", line]), ...values] }
  },
  read: ({ exitCode, output }) =>
    // Folders are told with a slash at their end.
    exitCode === 0 ? (printedAnswer(output)?.replace(/(.)\/$/, "$1") ?? null) : null,
}

function macScript(question: Question): [script: string[], values: string[]] {
  switch (question.kind) {
    case "saveFile":
      return [
        [
          "return POSIX path of (choose file name with prompt (item 1 of argv) default name (item 2 of argv))",
        ],
        [question.title, question.fileName],
      ]
    case "selectFolder":
      return [["return POSIX path of (choose folder with prompt (item 1 of argv))"], [question.title]]
    case "message":
      return [
        [
          "set labels to items 3 thru -1 of argv",
          `set answer to display dialog (item 2 of argv) with title (item 1 of argv) buttons labels default button 1 with icon ${question.isError ? "stop" : "note"}`,
          "return button returned of answer",
        ],
        // The system shows three buttons at most, the last one on the right.
        [question.title, question.text, ...question.buttons.slice(0, 3)],
      ]
  }
}
