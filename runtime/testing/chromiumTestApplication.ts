/*
 * Starts the Chromium runtime headless for a test, with its data in a fresh temporary folder, and
 * gives helpers to write pages, open them and run code inside them. A test writes a page, passes
 * the returned address to `open`, and ends with `quit`, which waits for the runtime to finish
 * before deleting the folder.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { pathToFileURL } from "node:url"
import { vi } from "vitest"
import { createChromiumRuntime, type ChromiumRuntimeOptions } from "../chromium/index.ts"
import type { PageWindow } from "../chromium/pageWindow.ts"
import type { DesktopRuntime, DesktopWindow, WindowOptions } from "../desktopRuntime.ts"

/** A real runtime without a display, in a folder of its own, with pages written by the test. */
export interface TestApplication {
  runtime: DesktopRuntime
  folder: string
  write(name: string, text: string): string
  open(page: string, options?: Partial<WindowOptions>): Promise<DesktopWindow>
  quit(): Promise<void>
}

export async function startTestApplication(options: ChromiumRuntimeOptions = {}): Promise<TestApplication> {
  const folder = mkdtempSync(join(tmpdir(), "orvel-runtime-"))
  // Stands for the end of the process: the runtime's `exitProcess` resolves it, so quitting
  // doesn't stop the test runner.
  const exited = Promise.withResolvers<void>()
  const runtime = await createChromiumRuntime({
    headless: true,
    folders: { userData: join(folder, "data") },
    // Options given by the test replace these whole. With its own `exitProcess`, nothing resolves
    // `exited` and `quit` would wait forever; with its own `folders`, the data folder above is no
    // longer used.
    exitProcess: () => exited.resolve(),
    ...options,
  })
  await runtime.application.takeSingleInstanceLock()
  await runtime.application.whenReady()
  const write = (name: string, text: string) => {
    writeFileSync(join(folder, name), text)
    return pathToFileURL(join(folder, name)).href
  }
  return {
    runtime,
    folder,
    write,
    async open(page, windowOptions = {}) {
      const window = await runtime.openWindow({
        title: "Essai",
        width: 800,
        height: 600,
        backgroundColour: "#0b1326",
        address: page,
        bridgeScript: "port.expose('orvelDesktop', port)",
        ...windowOptions,
      })
      // The window is handed over only once its page has loaded, so a test can evaluate in it at
      // once.
      await (window as PageWindow).whenLoaded()
      return window
    },
    async quit() {
      runtime.application.quit()
      await exited.promise
      // Files may still be held for a moment after the exit, hence the retries.
      rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
    },
  }
}

/** Runs an expression in a window's page, as its own scripts would. */
export async function evaluate<Value>(window: DesktopWindow, expression: string): Promise<Value> {
  // A promise is awaited in the page and its value comes back as a copy, so the expression must
  // give something that can be serialised, not a live element.
  const { result, exceptionDetails } = await (window as PageWindow).page.send("Runtime.evaluate", {
    expression,
    awaitPromise: true,
    returnByValue: true,
    userGesture: true,
  })
  // An error thrown in the page fails the test here instead of passing for an undefined result.
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
  return result.value as Value
}

/** Checks again until it holds: a machine that runs every test at once takes its time. */
export function eventually(check: () => unknown): Promise<unknown> {
  // Only a throw or a rejection causes another try; a check that returns false counts as holding,
  // so it should use assertions.
  return vi.waitFor(check, { interval: 40 })
}
