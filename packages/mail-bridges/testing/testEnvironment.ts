/*
 * Replaces time, network and keychain for tests of the mail code. Time stands still until a test
 * advances it, and requests are recorded and answered by a function the test supplies. Aborting a
 * request ends the wait for that function, so time limits can be tested without real delays.
 */
import type { ProtectedStorage } from "#runtime/desktopRuntime.ts"
import { mailHosts } from "../environment.ts"
import type { Clock, MailEnvironment } from "../provider.ts"

/** A clock that moves only when told to. */
export interface HandClock extends Clock {
  advance(milliseconds: number): void
  /** Delays of the timers that still run. */
  waiting(): number[]
}

export function handClock(start = Date.UTC(2026, 2, 9, 8)): HandClock {
  let time = start
  const timers = new Set<{ due: number; action: () => void }>()
  return {
    now: () => time,
    after(milliseconds, action) {
      const timer = { due: time + milliseconds, action }
      timers.add(timer)
      return () => void timers.delete(timer)
    },
    // A timer set for 100 is still waiting with 40 left after an advance of 60; another 40 makes
    // it run, since a timer due exactly now counts.
    advance(milliseconds) {
      time += milliseconds
      for (const timer of timers) {
        if (timer.due > time) continue
        // Removed before it runs, so an action that advances the clock again can't trigger itself
        // twice.
        timers.delete(timer)
        timer.action()
      }
    },
    waiting: () => [...timers].map(({ due }) => due - time),
  }
}

/** Answers the requests that the code sends out, and remembers them. */
export interface TestEnvironment extends MailEnvironment {
  readonly clock: HandClock
  readonly requests: Request[]
  readonly lines: string[]
}

export function testEnvironment(answer: (request: Request) => unknown): TestEnvironment {
  const requests: Request[] = []
  const lines: string[] = []
  return {
    clock: handClock(),
    hosts: mailHosts({ gateway: "https://gateway.test" }),
    requests,
    lines,
    log: (line) => void lines.push(line),
    async fetch(input, init) {
      const request = new Request(input, init)
      // The copy keeps the body readable for the test, even after `answer` has consumed the
      // original.
      requests.push(request.clone())
      const answered = await Promise.race([answer(request), aborted(request.signal)])
      // A plain value becomes a JSON answer with status 200; other statuses need a Response.
      return answered instanceof Response ? answered : Response.json(answered)
    },
  }
}

function aborted(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => signal.addEventListener("abort", () => reject(signal.reason)))
}

export function testKeychain(): ProtectedStorage & { locked: boolean } {
  return {
    locked: false,
    // Reads `locked` at each call, so a test can lock the keychain midway.
    isAvailable() {
      return !this.locked
    },
    // Reverses octets, not characters, so accented text survives the way back.
    encrypt: (text) => Buffer.from(text).reverse(),
    decrypt: (bytes) => Buffer.from(bytes).reverse().toString(),
  }
}
