import { expect, it } from "vitest"
import type { OrvelDesktop } from "#common/desktop/orvelDesktop.ts"
import type { BridgePort } from "#runtime/desktopRuntime.ts"
import { bridgeScript } from "./pageBridge.ts"

/** Runs the script as the runtime does: from its text alone, with its port. */
function openPage(pageArguments: string[] = [], answer: unknown = null) {
  const requests: unknown[][] = []
  const exposed: Record<string, object> = {}
  const listeners = new Map<string, (payload: unknown) => void>()
  let zoom = 1
  const port: BridgePort = {
    pageArguments,
    platform: "linux",
    async request(...request) {
      requests.push(request)
      return answer
    },
    on(event, listener) {
      listeners.set(event, listener)
      return () => listeners.delete(event)
    },
    async pathForFile(file) {
      if (file.name === "illisible") throw new Error("illisible")
      return file.name.startsWith("/") ? file.name : null
    },
    readZoomFactor: () => zoom,
    setZoomFactor(factor) {
      zoom = factor
    },
    expose(name, value) {
      exposed[name] = value
    },
  }
  new Function("port", bridgeScript)(port)
  return { desktop: exposed.orvelDesktop as OrvelDesktop, exposed, requests, listeners }
}

it("gives the page one object", () => {
  expect(Object.keys(openPage().exposed)).toEqual(["orvelDesktop"])
})

it.each([
  [["--autre=1", "--orvel-backend-port=3101"], 3101],
  [["--orvel-backend-port=0"], null],
  [["--orvel-backend-port=70000"], null],
  [["--orvel-backend-port=31.5"], null],
  [["--orvel-backend-port=abc"], null],
  [["--orvel-backend-port="], null],
  [[], null],
])("reads %j as port %s", (pageArguments, port) => {
  expect(openPage(pageArguments).desktop.backendPort).toBe(port)
})

it("drops into a folder the files that lie on the disk, and counts the others", async () => {
  const { desktop, requests } = openPage([], { dossier: "/chantier", deposes: [], refuses: [] })
  const fichiers = [new File([], "/a.pdf"), new File([], "fabriqué"), new File([], "illisible")]
  const result = await desktop.apercu.deposer({ projectId: "p", dossier: "/chantier", fichiers })
  expect(requests).toEqual([
    ["orvel:apercu:deposer", { projectId: "p", dossier: "/chantier", chemins: ["/a.pdf"] }],
  ])
  expect(result.sansChemin).toBe(2)
})

it("passes on the named fields only", async () => {
  const { desktop, requests } = openPage()
  const extra = { port: 22, programme: "/bin/sh" }
  const delivery = { projectId: "p", deliverableId: "d", jetonAuth: "a", ...extra }
  await desktop.livraison.livrer({ ...delivery, jeton: "" })
  await desktop.livraison.livrer({ ...delivery, jeton: "choix" })
  await desktop.apercu.demarrer({ projectId: "p", filePath: "/a.docx", panneau: "1", ...extra })
  expect(requests).toEqual([
    ["orvel:livraison:livrer", { projectId: "p", deliverableId: "d", jetonAuth: "a" }],
    ["orvel:livraison:livrer", { projectId: "p", deliverableId: "d", jeton: "choix", jetonAuth: "a" }],
    ["orvel:apercu:demarrer", { projectId: "p", filePath: "/a.docx", panneau: "1" }],
  ])
})

it("holds the zoom within its bounds and ignores what is no number", () => {
  const { zoom } = openPage().desktop
  expect([2, 0.5, 1.1, "grand" as never].map(zoom.regler)).toEqual([1.3, 0.8, 1.1, 1.1])
  expect(zoom.lire()).toBe(1.1)
})

it("hears an event until the subscription is withdrawn", () => {
  const { desktop, listeners } = openPage()
  const heard: string[] = []
  const withdraw = desktop.surFenetreFermee((cle) => heard.push(cle))
  listeners.get("orvel:fenetreFermee")?.("planning-1")
  withdraw()
  expect(heard).toEqual(["planning-1"])
  expect(listeners.size).toBe(0)
})
