/*
 * Plays the start and the end of the whole application on a fake runtime, but with a real backend
 * process on a real local port. `start` lays out a tiny build, assembles the desktop, plans its
 * closing and begins to open it, without waiting for the end of that. A test can therefore step in
 * during the start, or await `opening` first, and then reads what the fake has recorded: windows,
 * dialogs and messages.
 */
import { EventEmitter } from "node:events"
import { existsSync } from "node:fs"
import { join } from "node:path"
import { pathToFileURL } from "node:url"
import { expect, it, onTestFinished, vi } from "vitest"
import { createFakeRuntime, type FakeRuntimeOptions } from "#runtime/testing/fakeRuntime.ts"
import { freePort, HEALTHY_BACKEND, layOutBuild } from "../testing/layOutBuild.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { planClosing } from "./closeDesktop.ts"
import { createDesktop } from "./createDesktop.ts"
import { openDesktop } from "./openDesktop.ts"
import { outliveErrors } from "./unexpectedErrors.ts"

/** With `isLate` the user is told that the application is starting; else the backend is in time, however long it takes. */
async function start({ isLate, ...options }: FakeRuntimeOptions & { backend?: string; isLate?: true } = {}) {
  // Serves as user data and logs and also holds the build, which is why the tests look here for
  // both backend.pid and the interface's page.
  const folder = temporaryFolder()
  const runtime = createFakeRuntime({
    ...options,
    folders: { userData: folder, logs: folder, resources: layOutBuild(folder, options.backend) },
  })
  // Chosen beforehand, so that a test can call the backend itself and compare the port given to
  // the page.
  const port = await freePort()
  const env = {
    ORVEL_BRISAL_PORT: String(port),
    // No need to look around the machine for them.
    ORVEL_PYTHON_BIN: "/python",
    ORVEL_PYTHON_PLANS_BIN: "/python",
    OFFICECLI_BIN: "/officecli",
  }
  // A bare emitter is enough: signals and errors emitted on it reach the desktop's handlers
  // without touching the process that runs the tests.
  const host = Object.assign(new EventEmitter(), { env }) as unknown as NodeJS.Process
  const desktop = createDesktop(runtime, host)
  planClosing(desktop, host)
  // Not awaited. It is returned inside an object, because a promise returned directly would be
  // awaited along with `start`.
  const opening = openDesktop(desktop, isLate ? 0 : 60_000)
  // Runs even when the test fails, so that no backend outlives it.
  onTestFinished(() => desktop.launcher.stopBackend(true))
  return { runtime, desktop, host, port, folder, opening }
}

/**
 * Listens but answers 503, which keeps the start pending. The replacement depends on the exact
 * text `end("ok")`: if HEALTHY_BACKEND is reworded, nothing is replaced and the backend is
 * healthy.
 */
const UNREADY_BACKEND = HEALTHY_BACKEND.replace('end("ok")', "writeHead(503).end()")

/**
 * The waiting window has no bridge script, which tells it apart here. Closed windows are counted
 * too.
 */
const interfaceWindows = ({ openedWindows }: ReturnType<typeof createFakeRuntime>) =>
  openedWindows.filter(({ options }) => options.bridgeScript)

it("opens the interface on a running backend, and closes it all with the last window", async () => {
  const { runtime, port, folder, opening } = await start()
  await opening
  const [main, ...others] = runtime.openedWindows
  expect(others).toEqual([])
  expect(main!.options).toMatchObject({
    address: `${pathToFileURL(join(folder, "build/interface/index.html")).href}#/projets`,
    pageArguments: [`--orvel-backend-port=${port}`],
  })
  expect(main!.shown).toBe(true)
  expect(runtime.fileGuard?.allows("file:///etc/passwd")).toBe(false)
  expect(runtime.fileGuard?.allows(main!.options.address)).toBe(true)
  expect((await fetch(`http://127.0.0.1:${port}/api/health`)).status).toBe(200)

  main!.close()
  expect(runtime.hasQuit).toBe(true)
  // Closing only sends the backend a signal, so its pid file disappears a little later.
  await vi.waitUntil(() => !existsSync(join(folder, "backend.pid")))
})

it("opens all the same without its backend, and says so once the waiting window is gone", async () => {
  const { runtime, opening } = await start({ isLate: true, backend: "process.exit(3)" })
  const errorBox = vi.spyOn(runtime.dialogs, "errorBox").mockImplementation(async (title, text) => {
    expect(runtime.openedWindows.map((window) => window.isClosed())).toEqual([true])
    expect(title).toBe("Orvel n’a pas pu démarrer complètement")
    expect(text).toContain("\n\nDétail technique : Le serveur local de Orvel s'est arrêté")
  })
  // Resolves although the backend failed: the error is told, then the opening goes on to the main
  // window.
  await opening
  expect(errorBox).toHaveBeenCalledOnce()
  expect(interfaceWindows(runtime)).toHaveLength(1)
  expect(runtime.hasQuit).toBe(false)
})

it("fills a long start with a window that gives way to the main one, at the latest after 15 s", async () => {
  // Windows that don't paint at once leave only the time limit to close the waiting one.
  const { runtime, opening } = await start({ isLate: true, windowsPaintAtOnce: false })
  // Put in place before the main window opens, so that the 15 s limit is set on the fake clock.
  vi.useFakeTimers({ toFake: ["setTimeout"] })
  onTestFinished(() => void vi.useRealTimers())
  await opening
  const [waiting, main] = runtime.openedWindows
  expect(waiting!.isClosed()).toBe(false)
  vi.advanceTimersByTime(15_000)
  expect(waiting!.isClosed()).toBe(true)
  expect(main!.isClosed()).toBe(false)
})

it("started again, comes to the front, or opens a window when it has none left", async () => {
  // On other platforms, closing the last window would quit the application before it could be
  // reopened.
  const { runtime, opening } = await start({ platform: "darwin" })
  // Comes while nothing is open yet. It must not open a window of its own, since the start is
  // about to; the single focus counted below comes from the second call.
  runtime.fire("secondInstance", undefined)
  await opening
  runtime.fire("secondInstance", undefined)
  const [first] = interfaceWindows(runtime)
  expect(first!.focusCount).toBe(1)

  first!.close()
  expect(runtime.hasQuit).toBe(false)
  // Both events ask for a window while none is open, yet only one may appear: the two counted
  // below are the closed one and its successor.
  runtime.fire("secondInstance", undefined)
  runtime.fire("activate", undefined)
  await vi.waitUntil(() => runtime.windows().length > 0)
  expect(interfaceWindows(runtime)).toHaveLength(2)
})

it("tells of an error in the desktop process once, and leaves the windows open", async () => {
  const { runtime, host, opening } = await start()
  await opening
  // createDesktop and planClosing don't install this handler, so the test does.
  outliveErrors(host, runtime.dialogs)
  host.emit("uncaughtException", new TypeError("inattendu"))
  host.emit("uncaughtException", new TypeError("inattendu"))
  expect(runtime.shownDialogs.map(({ kind }) => kind)).toEqual(["errorBox"])
  expect(runtime.windows()).toHaveLength(1)
})

it("opens nothing more when it is asked to end while it starts", async () => {
  const { runtime, host, port, opening } = await start({ isLate: true, backend: UNREADY_BACKEND })
  const askHealth = () => fetch(`http://127.0.0.1:${port}/api/health`)
  // Retried until the backend listens, so that the signal arrives in the middle of the start and
  // not before it.
  expect(await vi.waitFor(askHealth)).toMatchObject({ status: 503 })
  host.emit("SIGTERM")
  await opening
  expect(runtime.hasQuit).toBe(true)
  await expect(askHealth()).rejects.toThrow()
  // Stopping the backend cuts its start short. As the opening looks at `quitting` before it looks
  // at the failure, the user isn't told of a breakdown.
  expect(runtime.shownDialogs).toEqual([])
  expect(interfaceWindows(runtime)).toEqual([])
})

it("gives each planning one window, and the planning back when it closes", async () => {
  const { runtime, opening } = await start()
  await opening
  const [main] = interfaceWindows(runtime)
  const request = { cle: "operation-1", hash: "/planning?operation=1", titre: "Planning — Lycée" }
  const open = (change = {}) => runtime.call(main!, "orvel:ouvrirFenetre", { ...request, ...change })

  // Two requests with the same key at the same moment share one window: the first opens it, the
  // second only brings it forward, hence the focus count of 1 below.
  expect(await Promise.all([open(), open()])).toEqual([true, true])
  expect(await open({ hash: "/projets" })).toBe(false)
  expect(await open({ hash: "/planning?x=<a>" })).toBe(false)
  expect(await open({ cle: "" })).toBe(false)
  // The refused requests left no window behind.
  const [, planning, ...others] = interfaceWindows(runtime)
  expect(others).toEqual([])
  expect(planning).toMatchObject({ title: "Planning — Lycée", shown: true, focusCount: 1 })

  // Mail belongs to the main window alone. There it answers with an empty list and a plain error,
  // as this environment names no gateway and the bridges never started.
  await expect(runtime.call(planning!, "orvel:mailAccounts")).rejects.toThrow("Fenêtre Orvel non autorisée.")
  expect(await runtime.call(main!, "orvel:mailAccounts")).toEqual([])
  expect(await runtime.call(main!, "orvel:mailConnect", "gmail")).toEqual({
    success: false,
    error: "La messagerie n'est pas disponible dans cette installation.",
  })

  // The planning is closed through its key, and the main window receives that key back. Afterwards
  // the key leads to no window, so showing it answers false.
  expect(await runtime.call(main!, "orvel:fermerFenetre", "operation-1")).toBe(true)
  expect(main!.sent).toEqual([{ event: "orvel:fenetreFermee", payload: "operation-1" }])
  expect(await runtime.call(main!, "orvel:montrerFenetre", "operation-1")).toBe(false)
})
