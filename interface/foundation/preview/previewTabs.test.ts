/*
 * Checks when a request reuses an open tab and what reopening does to its contents. The table
 * opens one tab, then searches with other metadata but the same type and text; the second test
 * passes one state through three openings.
 */
import { expect, test } from "vitest"
import { CLOSED_PREVIEW, findPreviewTab, openTab, withContents, type PreviewMetadata } from "./previewTabs.ts"

const opened = (metadata: PreviewMetadata, content = "texte") =>
  openTab(CLOSED_PREVIEW, content, "markdown", metadata)

// The columns are the case, the metadata of the open tab, the metadata asked for, and whether they
// must match.
test.each<[string, PreviewMetadata, PreviewMetadata, boolean]>([
  ["same file", { filePath: "/a/cr.md" }, { filePath: "/a/cr.md", fileName: "cr.md" }, true],
  [
    "same name in two folders",
    { filePath: "/a/cr.md", fileName: "cr.md" },
    { filePath: "/b/cr.md", fileName: "cr.md" },
    false,
  ],
  [
    "same title in two folders",
    { filePath: "/a/cr.md", title: "CR" },
    { filePath: "/b/cr.md", title: "CR" },
    false,
  ],
  ["same name, no path", { fileName: "cr.md" }, { fileName: "cr.md" }, true],
  ["same title", { title: "CR" }, { title: "CR " }, true],
  ["same text, nothing else known", {}, {}, true],
  ["another project", { title: "CR", projectId: "1" }, { title: "CR", projectId: "2" }, false],
  ["a project's tab asked without project", { title: "CR", projectId: "1" }, { title: "CR" }, false],
  ["a tab without project asked for one", { title: "CR" }, { title: "CR", projectId: "1" }, true],
])("%s: one tab %s", (_, shown, asked, same) => {
  // The text is "texte" on both sides in each row, so a row expecting false also shows that equal
  // text doesn't override differing paths or projects.
  expect(Boolean(findPreviewTab(opened(shown).tabs, "markdown", "texte", asked))).toBe(same)
})

test("opening a document again refreshes its tab, but never over what the user typed", () => {
  const first = opened({ filePath: "/a/cr.md", fileName: "Writing to cr.md" })
  // The "Writing to " of the given file name is left out of the title.
  expect(first.tabs[0]).toMatchObject({ title: "cr.md", isDirty: false })
  const again = openTab(first, "version 2", "markdown", { filePath: "/a/cr.md", language: "fr" })
  expect(again.tabs).toMatchObject([{ content: "version 2", originalContent: "version 2", isDirty: false }])

  // Content now differs from its original "version 2", which makes the tab dirty and shields it
  // from "version 3".
  const typed = { ...again, tabs: [withContents(again.tabs[0]!, "version 2 relue", "version 2")] }
  const over = openTab(typed, "version 3", "markdown", { filePath: "/a/cr.md" })
  expect(over.tabs).toMatchObject([
    { content: "version 2 relue", originalContent: "version 2", isDirty: true },
  ])
  // Metadata is merged, so the language given at the second opening outlives a third that doesn't
  // mention it.
  expect(over.tabs[0]!.metadata).toMatchObject({ language: "fr" })
})
