/*
 * Tries the menu in a real page with key events sent through the browser, then checks the
 * functions that filter its entries and step the zoom. The page tests share one window and depend
 * on their order: the first needs the text selected by beforeAll, and the one that quits has to be
 * the last to use the page.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest"
import {
  evaluate,
  eventually,
  startTestApplication,
  type TestApplication,
} from "../../testing/chromiumTestApplication.ts"
import type { PageWindow } from "../pageWindow.ts"
import { drawnMenus, nextZoom } from "./menuRoles.ts"

/**
 * The bit for Ctrl in the modifiers of Input.dispatchKeyEvent.
 */
const CONTROL = 2

let application: TestApplication
let window: PageWindow

beforeAll(async () => {
  application = await startTestApplication()
  application.runtime.setMenu({
    menus: [
      { label: "Fichier", entries: [{ role: "quit", label: "Quitter" }] },
      {
        label: "Édition",
        entries: [
          { role: "cut", label: "Couper" },
          { separator: true },
          { role: "paste", label: "Coller" },
          { role: "selectAll", label: "Tout sélectionner" },
        ],
      },
    ],
  })
  const page = application.write(
    "champ.html",
    `<textarea id=champ autofocus>bonjour</textarea><script>
      window.pressed = []
      addEventListener("keydown", ({ key }) => pressed.push(key))
    </script>`,
  )
  window = (await application.open(page)) as PageWindow
  // With all the text selected, cutting empties the field and pasting has something to bring back.
  await evaluate(window, "champ.select()")
})
afterAll(() => application.quit())

async function press(key: string, modifiers = 0): Promise<void> {
  const windowsVirtualKeyCode = { Alt: 18 }[key]
  // rawKeyDown carries no text, so these keys type nothing into the field.
  for (const type of ["rawKeyDown", "keyUp"] as const)
    await window.page.send("Input.dispatchKeyEvent", { type, key, modifiers, windowsVirtualKeyCode })
}

test("opens with Alt, is used with the keyboard, and acts on the field that has the focus", async () => {
  // Alt marks Fichier, ArrowRight moves the mark to Édition, ArrowDown opens it on Couper and
  // Enter chooses that.
  for (const key of ["Alt", "ArrowRight", "ArrowDown", "Enter"]) await press(key)
  await eventually(async () => expect(await evaluate(window, "champ.value")).toBe(""))
  // F10 marks the bar again and é opens Édition on Couper; ArrowDown then steps over the separator
  // to Coller.
  for (const key of ["F10", "é", "ArrowDown", "Enter"]) await press(key)
  await eventually(async () => expect(await evaluate(window, "champ.value")).toBe("bonjour"))
  expect(await evaluate(window, "document.activeElement.id")).toBe("champ")
  // The first Alt reaches the page because the menu waits for its release; the later keys are
  // stopped. The filter drops empty names, as the editing commands are sent without a key.
  expect(await evaluate(window, "pressed.filter(Boolean)")).toEqual(["Alt"])
})

test("takes the browser’s own shortcuts away, and no other", async () => {
  // The timeout reads defaultPrevented once all listeners have had their turn.
  await evaluate(
    window,
    `addEventListener("keydown", (event) => setTimeout(() => (window.prevented = event.defaultPrevented)))`,
  )
  const isPrevented = async (key: string) => {
    await press(key, CONTROL)
    return evaluate(window, "new Promise((resolve) => setTimeout(() => resolve(prevented)))")
  }
  expect(await isPrevented("n")).toBe(true)
  expect(await isPrevented("r")).toBe(true)
  expect(await isPrevented("b")).toBe(false)
})

test("quits with its shortcut", async () => {
  const quitting = vi.fn()
  application.runtime.application.on("willQuit", quitting)
  // Not awaited, as this key ends the application that would answer.
  window.page.tell("Input.dispatchKeyEvent", { type: "rawKeyDown", key: "q", modifiers: CONTROL })
  await eventually(() => expect(quitting).toHaveBeenCalledOnce())
})

test("leaves out the entries that can’t work and the separators around them", () => {
  const separator = { separator: true } as const
  const [menu] = drawnMenus({
    menus: [
      {
        label: "Orvel",
        entries: [
          { role: "hide", label: "Masquer" },
          separator,
          { role: "about", label: "À propos" },
          separator,
          { role: "unhide", label: "Tout afficher" },
          separator,
          { role: "quit", label: "Quitter" },
          separator,
        ],
      },
      { label: "Vide", entries: [{ role: "hideOthers", label: "Masquer les autres" }] },
    ],
  })
  // The hide, unhide and hideOthers roles aren't in the table. That leaves a separator in front,
  // two in a row and one at the end, of which a single one stays; Vide loses its only entry and
  // goes.
  expect(menu!.entries.map((entry) => ("role" in entry ? entry.role : "—"))).toEqual(["about", "—", "quit"])
})

// 1.15 lies between two steps and goes to the nearest on either side. Nothing lies beyond 3, so it
// stays.
test.each([
  [1, 1, 1.1],
  [1.15, 1, 1.25],
  [1.15, -1, 1.1],
  [3, 1, 3],
] as const)("from a zoom of %d, a step of %d leads to %d", (factor, direction, expected) => {
  expect(nextZoom(factor, direction)).toBe(expected)
})
