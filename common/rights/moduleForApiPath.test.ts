/*
 * Checks which module each form of API address leads to, including full URLs, missing leading
 * slashes and addresses that belong to no module.
 */
import { expect, test } from "vitest"
import { moduleForApiPath } from "./moduleForApiPath.ts"

// "constructor" must stay unknown although plain objects inherit a property of that name.
test.each([
  ["http://localhost:3100/api/operation/42/journal/notes?x=1", "journal"],
  ["/api/operation/42", undefined],
  ["/api/operation/42/lots/7/marche", "offres"],
  ["/api/operation/42/lots/7", undefined],
  ["/api/operation/42/inconnu", undefined],
  ["/api/lots/7/marche", "offres"],
  ["/api/lots/7", "financier"],
  ["/api/courrier/envois", "courrier"],
  ["api/cr/12", "reunions"],
  ["/api/constructor", undefined],
  ["/api/moex/projects", undefined],
])("%s → %s", (url, module) => {
  expect(moduleForApiPath(url)).toBe(module)
})
