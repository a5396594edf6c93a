// @vitest-environment happy-dom
import { act, renderHook, waitFor } from "@testing-library/react"
import { afterEach, expect, test, vi } from "vitest"
import { STORAGE_KEYS } from "../../state/storageKeys.ts"
import { useTermsReconsent } from "./termsConsent.ts"
import { TERMS_VERSION } from "./termsVersion.ts"

/**
 * The proof of one user, stored under the key followed by a colon and the user's name; null as
 * long as none was written.
 */
const proof = () => localStorage.getItem(`${STORAGE_KEYS.CGU_PROOF_VERSION}:camille`)

afterEach(() => {
  vi.unstubAllGlobals()
  localStorage.clear()
})

test("new terms are asked for outside the setup, and a proof that was lost is sent again", async () => {
  // Any version other than the current one counts as not accepted, so "0.9" makes the terms due.
  localStorage.setItem(`${STORAGE_KEYS.CGU_ACCEPTED_VERSION}:camille`, "0.9")
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")))
  const layout = renderHook(({ enabled }) => useTermsReconsent(enabled, "camille"), {
    initialProps: { enabled: false },
  })
  // The terms are already due here, but the hook stays silent while it is disabled.
  expect(layout.result.current.showCguReconsent).toBe(false)
  layout.rerender({ enabled: true })
  expect(layout.result.current.showCguReconsent).toBe(true)
  await act(async () => layout.result.current.acceptCgu())
  // The refused request does not hold the user back: the dialog goes, and only the proof is
  // missing.
  expect([layout.result.current.showCguReconsent, proof()]).toEqual([false, null])
  layout.unmount()

  // The backend answers again, and a fresh mount stands for a later start: it finds the acceptance
  // without its proof and sends it.
  vi.stubGlobal("fetch", async () => Response.json({}))
  expect(renderHook(() => useTermsReconsent(true, "camille")).result.current.showCguReconsent).toBe(false)
  await waitFor(() => expect(proof()).toBe(TERMS_VERSION))
})

test("an acceptance from before the values had an owner counts", () => {
  localStorage.setItem(STORAGE_KEYS.CGU_ACCEPTED_VERSION, TERMS_VERSION)
  vi.stubGlobal("fetch", async () => Response.json({}))
  expect(renderHook(() => useTermsReconsent(true, "camille")).result.current.showCguReconsent).toBe(false)
  // The value without an owner has counted for camille, who read it first; nadia is still asked.
  expect(renderHook(() => useTermsReconsent(true, "nadia")).result.current.showCguReconsent).toBe(true)
})
