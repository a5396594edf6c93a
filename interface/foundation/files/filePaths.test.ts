/*
 * Checks how a link and a root combine into one path with forward slashes. A stray `%` that cannot
 * be decoded stays as it is, while a web address, a relative root or an empty link gives
 * undefined.
 */
import { expect, test } from "vitest"
import { resolveWorkspacePath } from "./filePaths.ts"

test.each([
  ["Photos%20du%2012/mur.jpg", "C:\\Chantier\\", "C:/Chantier/Photos du 12/mur.jpg"],
  ["100%.png", "/a", "/a/100%.png"],
  ["D:\\Photos\\mur.jpg", undefined, "D:/Photos/mur.jpg"],
  ["\\\\nas\\mur.jpg", "/a", "//nas/mur.jpg"],
  ["https://orvel.test/mur.jpg", "/a", undefined],
  ["mur.jpg", "relatif", undefined],
  ["", "/a", undefined],
])("%s in %s is %s", (target, root, path) => {
  expect(resolveWorkspacePath(target, root)).toBe(path)
})
