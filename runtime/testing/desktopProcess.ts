/** A whole desktop process for the tests, in the data folder given as its argument. It tells what happens to it. */
import { createChromiumRuntime } from "../chromium/index.ts"

const { application, openWindow } = await createChromiumRuntime({
  headless: true,
  folders: { userData: process.argv[2]! },
})
application.on("secondInstance", () => console.log("une autre instance"))
application.on("willQuit", () => console.log("fermeture"))
application.on("allWindowsClosed", () => application.quit())
application.on("childProcessGone", ({ type, reason }) => console.log(`fin anormale ${type} ${reason}`))
process.on("SIGTERM", () => application.quit())

if (await application.takeSingleInstanceLock()) {
  await application.whenReady()
  await openWindow({
    title: "Essai",
    width: 400,
    height: 300,
    backgroundColour: "#ffffff",
    address: "data:text/html,<p>Essai",
    bridgeScript: "",
  })
  console.log("ouverte")
} else {
  console.log("déjà ouverte")
  application.quit()
}
