// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest"
import { showError } from "#interface/foundation/links/showError.ts"
import { attachFiles } from "./attachFiles.ts"
import { formatChipSize } from "./chipSize.ts"
import { attachPastedFiles } from "./pastedFiles.ts"
import { uploadTracked } from "./uploadFile.ts"
import { uploadProgressOf } from "./uploadProgress.ts"

// A `showError` that only records calls lets the tests count the messages and read their text.
vi.mock("#interface/foundation/links/showError.ts", () => ({ showError: vi.fn() }))
// The rest of the module stays real, so the files under test still compare errors with the true
// `FILE_TOO_LARGE`; only the upload is replaced, and the start of the file name decides how it
// ends.
vi.mock("./uploadFile.ts", async (original) => ({
  ...(await original<object>()),
  uploadTracked: vi.fn(async ({ name }: File) => {
    // The message has to equal `FILE_TOO_LARGE` to the letter, since callers recognise this case
    // by `error.message` and treat any other text as one lost file.
    if (name.startsWith("lourd")) throw new Error("FILE_TOO_LARGE")
    if (name.startsWith("perdu")) throw new Error("Upload failed: network error")
    return `/envoyes/${name}`
  }),
}))

/** The desktop knows the place of files whose name does not begin with « copie ». */
const getPathForFile = async ({ name }: File) => (name.startsWith("disque") ? `/disque/${name}` : null)

// Calls are cleared before each test, so that `toHaveBeenCalledOnce` and its like count one
// gesture alone.
beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, "error").mockImplementation(() => {})
  vi.spyOn(console, "warn").mockImplementation(() => {})
  Object.assign(window, { orvelDesktop: { getPathForFile } })
})

const file = (name: string, type = "") => new File(["…"], name, { type })

/**
 * Stays empty when `attachFiles` returns without calling `onFilesAdded`, which is how the tests
 * see that a gesture brought nothing.
 */
async function attach(...names: string[]): Promise<string[]> {
  const attached: string[] = []
  const taker = { onFilesAdded: (paths: string[]) => void attached.push(...paths) }
  await attachFiles(
    names.map((name) => file(name)),
    taker,
    "Échec",
  )
  return attached
}

test("a file of the disk joins by its place there, another is sent first", async () => {
  expect(await attach("disque.exe", "autre.pdf")).toEqual(["/disque/disque.exe", "/envoyes/autre.pdf"])
  expect(uploadTracked).toHaveBeenCalledOnce()
  expect(showError).not.toHaveBeenCalled()
})

test("a file that is lost on the way is told, and the others join", async () => {
  expect(await attach("perdu.pdf", "autre.pdf")).toEqual(["/envoyes/autre.pdf"])
  expect(showError).toHaveBeenCalledExactlyOnceWith("Échec")
})

// « disque.pdf » already had its path when « lourd.pdf » failed, yet it is dropped too: paths are
// handed over only after the loop, which the large file leaves early.
test("a file that is too large ends the gesture", async () => {
  expect(await attach("disque.pdf", "lourd.pdf", "autre.pdf")).toEqual([])
  expect(showError).toHaveBeenCalledExactlyOnceWith("Échec")
})

// The second and third « a.txt » become « a_2.txt » and « a_3.txt »; « disque.png » keeps its own
// path because it lies on the disk. « image.png » sets `hasRefusedPicture`, and « plan.dwg »,
// whose extension is not listed, sets `isIncomplete`.
test("pasted files of one name are told apart; a screenshot and an unknown kind are refused", async () => {
  const files = ["a.txt", "a.txt", "a.txt", "disque.png", "plan.dwg"].map((name) => file(name))
  expect(await attachPastedFiles([...files, file("image.png", "image/png")], "c")).toEqual({
    paths: ["/envoyes/a.txt", "/envoyes/a_2.txt", "/envoyes/a_3.txt", "/disque/disque.png"],
    hasRefusedPicture: true,
    isIncomplete: true,
  })
})

test("the progress of several files follows their sizes", () => {
  // (1000 × 100 + 3000 × 0) / 4000 gives 25, where a plain mean of the two percentages would give
  // 50.
  const sent = { size: 1000, percent: 100 }
  expect(uploadProgressOf([sent, { size: 3000, percent: 0 }])).toEqual({ activeCount: 2, overallPercent: 25 })
  expect(uploadProgressOf([])).toEqual({ activeCount: 0, overallPercent: 0 })
})

// Zero is raised to 1 before the logarithm and so stays in bytes. 1 572 864 is 1.5 × 1024², which
// reaches the third unit, and decimals begin there: hence « 2KB » but « 3.0GB ».
test.each([
  [0, "0B"],
  [512, "512B"],
  [2048, "2KB"],
  [1_572_864, "1.5MB"],
  [3 * 1024 ** 3, "3.0GB"],
])("%i bytes read %s", (bytes, text) => {
  expect(formatChipSize(bytes)).toBe(text)
})
