/*
 * Makes the page answer its own bridge by setting the loopback transport and then registering the
 * groups of providers. The conversation and database groups also receive `core` as a function that
 * is not called here, so installing them does not fetch the conversation code.
 */
import type { ConversationCore } from "../../conversations/conversationCore.ts"
import { installFileProviders } from "../../files/installFileProviders.ts"
import { loopbackTransport, setBridgeTransport } from "../bridge.ts"
import { installApplicationProviders } from "./applicationProviders.ts"
import { installConversationProviders } from "./conversationProviders.ts"
import { installDatabaseProviders } from "./databaseProviders.ts"
import { installEmailProviders } from "./emailProviders.ts"
import { installInheritedProviders } from "./inheritedProviders.ts"
import { installSystemSettingsProviders } from "./systemSettingsProviders.ts"

/** From here on the page answers its own channels. */
export function installChannelProviders(core: () => Promise<ConversationCore>): void {
  setBridgeTransport(loopbackTransport)
  installConversationProviders(core)
  installDatabaseProviders(core)
  installEmailProviders()
  installSystemSettingsProviders()
  installApplicationProviders()
  installFileProviders()
  installInheritedProviders()
}
