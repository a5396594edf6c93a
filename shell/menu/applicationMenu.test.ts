/*
 * Builds the menu for the four combinations of platform and packaging, and checks its labels and
 * roles as plain data.
 */
import { expect, it } from "vitest"
import { modeleDuMenu } from "./applicationMenu.ts"

/**
 * Whole words in this exact case. It is applied to labels alone, since roles are English by
 * nature.
 */
const ENGLISH =
  /\b(File|Edit|View|Window|Help|Undo|Redo|Cut|Copy|Paste|Select All|Reload|Toggle|Quit|Hide|About|Minimize|Close|Zoom)\b/

it.each([
  { estMac: true, empaquete: true },
  { estMac: true, empaquete: false },
  { estMac: false, empaquete: true },
  { estMac: false, empaquete: false },
])("is whole and in French (%j)", (choices) => {
  // Menus and their entries are put in one list; separators have no label and drop out below.
  const entries = modeleDuMenu(choices).menus.flatMap((menu) => [menu, ...menu.entries])
  const labels = entries.flatMap((entry) => ("label" in entry ? [entry.label] : []))
  expect(labels.length).toBeGreaterThanOrEqual(14)
  expect(labels.filter((label) => label === "" || ENGLISH.test(label))).toEqual([])

  const roles = new Set(entries.map((entry) => ("role" in entry ? entry.role : "")))
  for (const role of ["undo", "cut", "copy", "paste", "selectAll", "quit", "minimize", "togglefullscreen"]) {
    expect(roles).toContain(role)
  }
  expect(roles.has("reload") || roles.has("toggleDevTools")).toBe(!choices.empaquete)
})
