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
  /** Taken from the examples of the shared parts. */
  examples?: boolean
}

export const SCREENS: Screen[] = [
  { name: "projets", route: "/projets" },
  {
    name: "selecteur",
    route: "/courrier?projet=tous",
    prepare: (page) => page.click("[data-testid=projet-global]"),
  },
  { name: "operations", route: "/operations" },
  { name: "demarrage", route: "/", firstStart: true },
  { name: "connexion", route: "/login" },
  ...[
    "page",
    "tables",
    "formulaires",
    "blocs",
    "graphiques",
    "droits",
    "lecture",
    "textes",
    "inconnus",
    "editeur",
    "composants",
  ].map((part) => ({
    name: `kit-${part}`,
    route: `/kit?partie=${part}`,
    examples: true,
  })),
]
