import { createPublicKey, type KeyObject } from "node:crypto"
import { EventEmitter } from "node:events"
import type { DesktopApplication } from "#runtime/desktopRuntime.ts"
import { readCloudConfig, type CloudConfig } from "#shell/backend/cloudConfig.ts"
import type { UpdateEngine, UpdateEngineEvents } from "../updateEngine.ts"
import { createUpdateEngine } from "./createUpdateEngine.ts"
import type { Installation } from "./installation.ts"

export interface UpdateSettings extends CloudConfig {
  /** Checks the signature of what the feed announces: a public key in DER, in Base64. */
  updatePublicKey?: string
}

export interface Feed {
  /** Without a slash at the end. */
  address: string
  publicKey: KeyObject
}

/** None when the deployment publishes no updates. */
export function readFeedSettings(application: DesktopApplication): Feed | null {
  const { gatewayOrigin, updatePublicKey }: UpdateSettings = readCloudConfig(application)
  if (!gatewayOrigin || !updatePublicKey) return null
  const key = Buffer.from(updatePublicKey, "base64")
  return {
    address: `${gatewayOrigin}/updates`,
    publicKey: createPublicKey({ key, format: "der", type: "spki" }),
  }
}

/** Throws where nothing can be installed. */
export function openUpdateEngine(
  application: DesktopApplication,
  feed: Feed | null,
  installation: Installation | null,
): UpdateEngine {
  if (!feed) return withoutFeed()
  if (!installation) throw new Error("l’application ne se trouve pas dans un dossier d’installation")
  return createUpdateEngine({
    feed,
    installation,
    versionInstallee: application.version,
    host: process,
    quit: application.quit,
  })
}

/** Never gives a verdict. */
function withoutFeed(): UpdateEngine {
  return Object.assign(new EventEmitter<UpdateEngineEvents>(), { async check() {}, quitAndInstall() {} })
}
