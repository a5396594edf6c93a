/*
 * Turns a question into the command line of zenity or kdialog, and that program's exit code and
 * output back into a path or a button's label. Both tools must pick the same main button when
 * asking and when reading, because neither prints its label: the reading works it out again from
 * the question. A null answer means that the user gave up.
 */
import { homedir } from "node:os"
import { join } from "node:path"
import { printedAnswer, type DialogTool, type Question } from "./dialogs.ts"

type Message = Extract<Question, { kind: "message" }>

/** The button that answers yes: the first that doesn't give up, or the only one. */
function mainButton({ buttons, cancelIndex }: Message): string {
  // With `Installer`, `Plus tard`, `Notes` and cancel index 1, this gives `Installer`. A lone
  // `Fermer` with cancel index 0 is skipped by the search and comes from the fallback.
  return buttons.find((_, index) => index !== cancelIndex) ?? buttons[0]!
}

export const zenity: DialogTool = {
  ask: (question) => ({ program: "zenity", arguments: zenityArguments(question) }),
  read({ exitCode, output }, question) {
    // For a path, a failure code means that nothing was chosen, whatever was printed.
    if (question.kind !== "message") return exitCode === 0 ? printedAnswer(output) : null
    // Further buttons are told by their label, with a failure.
    return exitCode === 0 ? mainButton(question) : printedAnswer(output)
  },
}

function zenityArguments(question: Question): string[] {
  const title = `--title=${question.title}`
  switch (question.kind) {
    case "saveFile":
      return [
        "--file-selection",
        "--save",
        "--confirm-overwrite",
        title,
        `--filename=${join(homedir(), question.fileName)}`,
      ]
    case "selectFolder":
      return ["--file-selection", "--directory", title, `--filename=${homedir()}/`]
    case "message": {
      const { buttons, cancelIndex, isError, text } = question
      const main = mainButton(question)
      // The main and cancel buttons have options of their own, so only the remaining labels become
      // extra buttons.
      const further = buttons.filter((label, index) => label !== main && index !== cancelIndex)
      const shape = isError ? "--error" : buttons.length === 1 ? "--info" : "--question"
      return [
        shape,
        title,
        "--no-markup",
        "--width=460",
        `--text=${text}`,
        `--ok-label=${main}`,
        ...(buttons.length > 1 ? [`--cancel-label=${buttons[cancelIndex]}`] : []),
        ...further.map((label) => `--extra-button=${label}`),
      ]
    }
  }
}

export const kdialog: DialogTool = {
  ask: (question) => ({ program: "kdialog", arguments: kdialogArguments(question) }),
  read({ exitCode, output }, question) {
    if (question.kind !== "message") return exitCode === 0 ? printedAnswer(output) : null
    // The exit code is the index in the list: for `Installer`, `Notes`, `Plus tard`, code 1 is
    // `Notes`. A code beyond the list gives null.
    return kdialogButtons(question)[exitCode] ?? null
  },
}

/** It knows three buttons, told by the exit code: yes, no, cancel. */
function kdialogButtons(question: Message): string[] {
  const main = mainButton(question)
  const cancel = question.buttons[question.cancelIndex]!
  const further = question.buttons.filter((label) => label !== main && label !== cancel)
  // The order must match the one in which `kdialogArguments` hands out the labels. Two buttons
  // give main then cancel, so cancelling is the "no" with code 1; with three it moves to code 2.
  return [main, ...further, cancel].slice(0, 3)
}

function kdialogArguments(question: Question): string[] {
  const title = ["--title", question.title]
  switch (question.kind) {
    case "saveFile":
      return [...title, "--getsavefilename", join(homedir(), question.fileName)]
    case "selectFolder":
      return [...title, "--getexistingdirectory", homedir()]
    case "message": {
      if (question.isError) return [...title, "--error", question.text]
      const [yes, no, cancel] = kdialogButtons(question)
      // A single button is both main and cancel, so `kdialogButtons` lists it twice; the count of
      // the question's own buttons is what tells this case apart.
      if (question.buttons.length === 1) return [...title, "--msgbox", question.text]
      const labels = ["--yes-label", yes!, "--no-label", no!]
      return cancel === undefined
        ? [...title, ...labels, "--yesno", question.text]
        : [...title, ...labels, "--cancel-label", cancel, "--yesnocancel", question.text]
    }
  }
}
