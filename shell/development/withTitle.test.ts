// @vitest-environment happy-dom
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { withTitle } from "./withTitle.ts"

it("keeps a window's title, whatever its page asks for", async () => {
  const runtime = createFakeRuntime()
  await withTitle(runtime, "Essai").openWindow({
    title: "Orvel",
    width: 800,
    height: 600,
    backgroundColour: "#000000",
    address: "http://127.0.0.1/",
    bridgeScript: "document.body.id = port",
  })
  const { title, bridgeScript } = runtime.openedWindows[0]!.options
  expect(title).toBe("Essai")
  new Function("port", bridgeScript!)("pont")
  expect(document.body.id).toBe("pont")
  document.head.innerHTML = "<title>Orvel</title>"
  document.title = "Connexion"
  expect(document.querySelector("title")?.textContent).toBe("Essai")
})
