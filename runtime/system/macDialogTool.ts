import { outputLines, type DialogTool, type Question } from "./dialogs.ts"

/** Texts are the script's arguments: nothing of theirs is ever read as a command. */
export const macDialogTool: DialogTool = {
  ask(question) {
    const [script, values] = macScript(question)
    const lines = ["on run argv", "activate", ...script, "end run"]
    return { program: "osascript", arguments: [...lines.flatMap((line) => ["-e", line]), ...values] }
  },
  read: ({ exitCode, output }) =>
    exitCode === 0
      ? outputLines(output).map((path) => (path.length > 1 ? path.replace(/\/$/, "") : path))
      : [],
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
    case "selectFiles":
      return [
        [
          `set chosen to choose file with prompt (item 1 of argv) multiple selections allowed true`,
          `set paths to ""`,
          "repeat with oneFile in chosen",
          "set paths to paths & POSIX path of oneFile & linefeed",
          "end repeat",
          "return paths",
        ].map((line) => (question.multiple ? line : line.replace("allowed true", "allowed false"))),
        [question.title],
      ]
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
