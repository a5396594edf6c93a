/*
 * Checks that `localImagePath` joins relative paths to the root with forward slashes, and returns
 * whole paths, or any path without a root, unchanged.
 */
import { expect, test } from "vitest"
import { localImagePath } from "./joinProjectPath.ts"

test.each([
  ["C:/proj/", "plans/../photo.png", "C:/proj/photo.png"],
  ["C:\\proj", "..\\..\\x.png", "C:/proj/x.png"],
  ["\\\\serveur\\projets", "./plans//a.png", "//serveur/projets/plans/a.png"],
  ["/home/proj", "/ailleurs/a.png", "/ailleurs/a.png"],
  ["/home/proj", "D:\\a.png", "D:\\a.png"],
  ["", "plans/a.png", "plans/a.png"],
])("in %s, %s is %s", (root, source, path) => {
  expect(localImagePath(root, source)).toBe(path)
})
