/*
 * Starts the interface. The first import is there for its side effects and is evaluated before the
 * modules listed after it. The body then sets up the bridge, authentication and language before
 * rendering `RootContent` inside `AppProviders`, so this setup has been called by the time the
 * first component runs.
 */
import "./foundation/boot/installWindowPatches.ts"
import "./foundation/theme/base.css"
import { createRoot } from "react-dom/client"
import { installAuthUserRoute } from "./foundation/authentication/authUserRoute.ts"
import { installRemoteAuthProviders } from "./foundation/authentication/remoteAuthProviders.ts"
import { AppProviders } from "./foundation/boot/AppProviders.tsx"
import { observeScreens } from "./foundation/boot/observeScreens.ts"
import { registerServiceWorker } from "./foundation/boot/registerServiceWorker.ts"
import { RootContent } from "./foundation/boot/RootContent.tsx"
import { installChannelProviders } from "./foundation/bridge/providers/installChannelProviders.ts"
import { installBridgeTransport } from "./foundation/bridge/socketTransport.ts"
import { readProjectsAhead } from "./frame/projects/loadProjects.ts"
import { startLanguage } from "./texts/language.ts"

readProjectsAhead()
// Until its narrow space is there, each size of our font costs a look at the system's fonts.
void document.fonts.load("1em 'IBM Plex Sans'", "\u202f")
installBridgeTransport()
// Passed as a function, so this import begins when the installer calls it and not on this line.
installChannelProviders(() => import("./conversation/conversationCore.ts"))
installRemoteAuthProviders()
installAuthUserRoute()
startLanguage()

// Not awaited: rendering does not wait for the registration.
void registerServiceWorker()
observeScreens()
// The page must hold an element with the id `root`; `createRoot` throws on null.
createRoot(document.getElementById("root")!).render(
  <AppProviders>
    <RootContent />
  </AppProviders>,
)
