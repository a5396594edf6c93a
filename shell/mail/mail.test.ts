/*
 * Checks how the mail bridges start, stop and answer the page, with no real mailbox behind them.
 * The starting tests pass a loader of their own to startMailBridges and compare the recorded calls
 * or the null answer. The last test registers the channels on a fake runtime and calls them from
 * the window that the main window also answers, so the check on the caller lets it through.
 */
import { expect, it } from "vitest"
import type { MailBridges } from "#mail-bridges/index.ts"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { registerMailChannels } from "./mailChannels.ts"
import { startMailBridges, stopMailBridges } from "./startMailBridges.ts"

function fakeBridges(failing: Partial<Record<keyof MailBridges, string>> = {}) {
  const calls: unknown[][] = []
  const bridges = new Proxy({} as MailBridges, {
    // An async loader resolves with this proxy. If "then" answered a function, the promise
    // machinery would call it and wait for a callback that never comes.
    get: (_target, name) =>
      name === "then"
        ? undefined
        : (...values: unknown[]) => {
            // Recorded before the throw, so a bridge that fails to start still appears in the list
            // of calls.
            calls.push([name, ...values])
            const message = failing[name as keyof MailBridges]
            if (message) throw new Error(message)
          },
  })
  return { bridges, calls: () => calls.map(([name]) => name) }
}

it("starts each bridge whatever became of the other, and stops both", async () => {
  const { bridges, calls } = fakeBridges({ startGmailBridge: "port pris" })
  expect(await startMailBridges(async () => bridges, "capacité")).toBe(bridges)
  stopMailBridges(bridges)
  expect(calls()).toEqual([
    "configureMailCapability",
    "startGmailBridge",
    "startOutlookBridge",
    "stopGmailBridge",
    "stopOutlookBridge",
  ])
})

it("goes without mail when the bridges cannot be loaded", async () => {
  expect(await startMailBridges(() => Promise.reject(new Error("absent")), "capacité")).toBeNull()
})

it("hands the session's refusal to the page, and hides an unreadable account list", async () => {
  const runtime = createFakeRuntime()
  const window = await runtime.openWindow({
    title: "Orvel",
    width: 1,
    height: 1,
    backgroundColour: "",
    address: "",
  })
  // One refusal serves both channels: the session's reaches the caller as an error, the list's
  // becomes an empty array.
  const refuse = () => Promise.reject(new Error("Session Orvel invalide."))
  const bridges = { session: { set: refuse }, listerComptes: refuse } as unknown as MailBridges
  const mainWindow = {
    current: () => window,
    settled: async () => window,
    createWindow: async () => window,
  }
  registerMailChannels(runtime.channels, mainWindow, () => bridges)
  await expect(runtime.call(window, "orvel:mailSession", 4)).rejects.toThrow("Session Orvel invalide.")
  expect(await runtime.call(window, "orvel:mailAccounts")).toEqual([])
})
