// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react"
import { expect, test, vi } from "vitest"
import type { UpdateState } from "#common/desktop/orvelDesktop.ts"
import { updateStateView } from "./updateStateView.ts"
import { useDesktopUpdate } from "./useDesktopUpdate.ts"

/**
 * An idle, error-free state on which each test overrides only the fields it is about.
 */
const state = (given: Partial<UpdateState>): UpdateState => ({
  phase: "inactif",
  versionInstallee: "1.0.0",
  versionDisponible: null,
  pourcentage: null,
  obligatoire: false,
  erreur: null,
  verifieLe: null,
  ...given,
})
/**
 * Reaches the unexported `failureTexts` through the error phase and keeps only the main text.
 */
const failed = (erreur: string) => updateStateView(state({ phase: "erreur", erreur }), true, "le site").texte

test("each state has its words and its gesture", () => {
  // A percentage of 37 has to appear both in the entry's text and as `progression`, and the
  // mandatory flag has to become the note.
  const downloading = state({ phase: "telechargement", pourcentage: 37, obligatoire: true })
  expect(updateStateView(downloading, true, "")).toMatchObject({
    entree: "Mise à jour · 37 %",
    progression: 37,
    note: "Cette mise à jour est obligatoire.",
  })
  // In a browser there is nothing to do, hence no action, even though the state is null as well.
  expect(updateStateView(null, false, "").action).toBeUndefined()
  expect(updateStateView(state({ phase: "pret" }), true, "")).toMatchObject({
    accent: true,
    action: { geste: "installer" },
  })
})

// One or more raw messages for each family of failure; the last matches no pattern and must fall
// through to the general text. The expected strings are only fragments, checked with `toContain`.
test.each([
  ["ENOSPC: no space left on device", "L’espace disque"],
  ["insufficient disk space", "L’espace disque"],
  ["getaddrinfo ENOTFOUND updates.test", "Orvel n’a pas pu joindre"],
  ["The request timed out", "Orvel n’a pas pu joindre"],
  ["préparation de la mise à jour interrompue", "L’installation"],
  ["signature", "La recherche de mise à jour n’a pas abouti."],
])("the failure « %s » is told as « %s… »", (error, text) => {
  expect(failed(error)).toContain(text)
})

test("a late answer never hides a newer state; one gesture at a time", async () => {
  // Promises settled by hand let the test choose the order in which the answers arrive.
  const first = Promise.withResolvers<UpdateState>()
  const search = Promise.withResolvers<UpdateState>()
  let push = (_: UpdateState) => {}
  const rechercher = vi.fn(() => search.promise)
  vi.stubGlobal("orvelDesktop", {
    miseAJour: {
      etat: () => first.promise,
      // Captures the hook's listener, so that `push` can play the desktop process announcing a
      // state; the returned function stands for the unsubscription.
      surEtat: (listener: typeof push) => ((push = listener), () => {}),
      rechercher,
      // A refusal that carries a state as well: the hook must return a message and also adopt that
      // state.
      installer: async () => ({ ok: false, etat: state({ phase: "preparation" }) }),
    },
  })
  const { result } = renderHook(useDesktopUpdate)
  // The announced `pret` comes before the answer to the initial read; the older idle state that
  // resolves next must not overwrite it.
  await act(async () => push(state({ phase: "pret" })))
  await act(async () => first.resolve(state({})))
  expect(result.current.etat!.phase).toBe("pret")

  await act(async () => {
    // Both calls are made in the same tick from the same render, so the guard against a second
    // gesture cannot wait for a re-render to take effect.
    const asked = [result.current.agir("rechercher"), result.current.agir("rechercher")]
    search.resolve(state({ phase: "a-jour" }))
    await Promise.all(asked)
  })
  expect(rechercher).toHaveBeenCalledOnce()
  await act(async () => expect(await result.current.agir("installer")).toMatch(/pas encore prête/))
  expect(result.current.etat!.phase).toBe("preparation")
})
