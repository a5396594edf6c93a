/*
 * Lists the pictures to take as data: a route, and where needed the gestures that bring the page
 * into the state to show. The gestures run after the page is visited and before the screenshot, so
 * each `prepare` ends by waiting for a visible sign of that state. Shared openings are functions
 * that several screens build on, and the series of example screens are generated from lists of
 * names. Names must differ, because each becomes a file name.
 */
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

/** Chooses the project, where the page asks for one, then writes what the picture shows. */
async function write(page: Page, text: string): Promise<void> {
  await page.locator(".project-card").click()
  // The keyboard types into whatever has the focus, so the text would be lost if typing began
  // before the field had it. An empty text still brings the page to this state.
  await page.waitForSelector(".new-conversation textarea:focus")
  await page.keyboard.type(text)
}

async function openDiscussions(page: Page): Promise<void> {
  await page.locator(".project-card").click()
  await page.locator(".sider-nav ::-p-text(Discussions)").click()
  await page.waitForSelector(".history-name")
}

/** Waits for the end of what moves, but for what turns as long as the agent works. */
async function settled(page: Page): Promise<void> {
  // An endless animation reports `Infinity` iterations and is let through; one with a finite count
  // holds the wait. With no animation, `every` is true at once.
  await page.waitForFunction(() =>
    document.getAnimations().every(({ effect }) => effect!.getComputedTiming().iterations === Infinity),
  )
}

const REQUEST =
  "Compare les relevés d’étanchéité du CCTP avec les plans de la toiture, et dis-moi ce qui manque pour lancer la consultation. "

export const SCREENS: Screen[] = [
  { name: "projets", route: "/projets" },
  {
    name: "selecteur",
    route: "/courrier?projet=tous",
    // Unlike a locator, `page.click` doesn't wait: the element must be there once the visit is
    // over, or the call throws.
    prepare: (page) => page.click("[data-testid=projet-global]"),
  },
  { name: "operations", route: "/operations" },
  { name: "nouvelle-discussion", route: "/guid", prepare: (page) => write(page, "") },
  { name: "nouvelle-discussion-longue", route: "/guid", prepare: (page) => write(page, REQUEST.repeat(8)) },
  {
    name: "discussion",
    route: "/guid",
    async prepare(page) {
      // A `\n` in typed text is pressed as Enter. The wait that follows is for another field,
      // `.send-box`, in place of the one `write` typed into.
      await write(page, "/scenario long Analyse les comptes rendus\n")
      await page.waitForSelector(".send-box textarea:focus")
      // Enter follows the first two pieces but not the last, which is therefore still in the field
      // when the picture is taken.
      await page.keyboard.type(`Merci\n${REQUEST}\nEt pour le lot 4`)
    },
  },
  {
    name: "discussion-travail",
    route: "/guid",
    async prepare(page) {
      await write(page, "/scenario plan Compare le CCTP aux plans\n")
      // The current step must exist before `settled` is asked, since a page where nothing moves
      // yet would pass at once.
      await page.waitForSelector(".carte-travail-plan .courante")
      await settled(page)
    },
  },
  {
    name: "discussion-question",
    route: "/guid",
    async prepare(page) {
      await write(page, "/scenario question Analyse le marché\n")
      await page.waitForSelector("::-p-text(réponds directement dans le chat.)")
      await settled(page)
    },
  },
  {
    name: "discussion-relue",
    route: "/conversation/demo-avenants",
    // Each locator waits for its element to appear and hold still, so a click can rely on what the
    // previous one opened without a wait in between.
    async prepare(page) {
      await page.locator(".carte-travail-entete").click()
      await page.locator(".carte-travail-corps .carte-travail-lien").click()
      await page.locator(".etape-entete").click()
      await page.waitForSelector("::-p-text(relancer la signature)")
      await settled(page)
    },
  },
  { name: "discussions", route: "/projets", prepare: openDiscussions },
  {
    name: "discussions-menu",
    route: "/projets",
    async prepare(page) {
      await openDiscussions(page)
      await page.click(".history-row", { button: "right" })
      await page.waitForSelector("[role=menuitem]:focus")
      // Stricter than `settled`: an endless animation would hold this one too.
      await page.waitForFunction(() => document.getAnimations().length === 0)
    },
  },
  {
    name: "recherche",
    route: "/projets",
    async prepare(page) {
      await page.locator("::-p-aria(Rechercher des messages)").click()
      // No field is named: the words go where the click on the search button left the focus. The
      // first `mark` then shows that results are displayed.
      await page.keyboard.type("relevés")
      await page.waitForSelector("mark")
    },
  },
  { name: "demarrage", route: "/", firstStart: true },
  {
    name: "connexion",
    route: "/projets",
    async prepare(page) {
      // The computer's user is signed in as long as nothing ends the session.
      await page.evaluate(() => void dispatchEvent(new Event("orvel:session-expiree")))
      await page.waitForSelector("input[type=password]")
    },
  },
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
  ...Object.entries({
    pdf: "Compte rendu n°24.pdf",
    classeur: "DPGF gros œuvre.xlsx",
    word: "CCTP lot 02 indice C.docx",
    diapositives: "Point de mars.pptx",
    image: "Façade sud.jpg",
    texte: "Relevé du géomètre.txt",
    abime: "Attestation.docx",
    visionneuse: "Ouvrir la visionneuse",
  }).map(([name, button]) => ({
    name: `kit-documents-${name}`,
    route: "/kit?partie=documents",
    examples: true,
    // `name` here is the key of the list, not the screen's full name: `visionneuse` waits inside
    // `[role=dialog]`, `pdf` inside `.card`. The selector holds one alternative for each way a
    // document may be drawn, and `[role=alert]` ends the wait where a message stands in its place.
    async prepare(page: Page) {
      await page.locator(`::-p-text(${button})`).click()
      const place = name === "visionneuse" ? "[role=dialog]" : ".card"
      await page.waitForSelector(
        `${place} :is(canvas, tr, iframe, .bfp-slide, .bfp-img, .bfp-text, [role=alert])`,
      )
    },
  })),
]
