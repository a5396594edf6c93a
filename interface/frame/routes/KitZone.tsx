import { lazy, Suspense, type ReactNode } from "react"
import { firstPageShown } from "./firstPage.ts"

const load = () => import("#interface/foundation/boot/KitConfiguration.tsx")

/**
 * What may use the component kit. The frame and its first page do without: the kit weighs a third of all that a window
 * would read before showing anything.
 */
export const KitZone = lazy(async () => ({ default: (await load()).KitConfiguration }))

const LateKitZone = lazy(async () => {
  await firstPageShown
  return { default: (await load()).KitConfiguration }
})

/** Fetched once the first page is there, so that the next one opens at once. */
export function preloadKit(): void {
  void load()
}

/** Something of another subject within the frame: neither the frame nor its first page waits for it. */
export function LatePart({ children }: { children: ReactNode }) {
  return (
    <Suspense>
      <LateKitZone>{children}</LateKitZone>
    </Suspense>
  )
}
