import type { Page } from "puppeteer-core"

/** One picture of the interface with the demonstration data. */
export interface Screen {
  /** Name of the file. */
  name: string
  route: string
  /** Gestures before the picture, such as opening a window or typing a search. */
  prepare?(page: Page): Promise<void>
  /** A first start, before setup: no signed-in preferences. */
  firstStart?: boolean
}

export const SCREENS: Screen[] = [
  { name: "projets", route: "/projets" },
  { name: "connexion", route: "/login" },
]
