/*
 * Reads the signed feed, brings a newer version beside the running one, and points the
 * installation to it when the process exits. `check` settles once the feed has been read; the
 * download runs on and tells its end through events. Three variables tie the parts together:
 * `isReceiving` turns away checks during a download, `ready` names the version that waits, and
 * `mustStartAgain` makes the exit ask for a new start.
 */
import type { KeyObject } from "node:crypto"
import { EventEmitter } from "node:events"
import { rm } from "node:fs/promises"
import { join } from "node:path"
import { errorMessage } from "#shell/errorMessage.ts"
import { logError } from "../log.ts"
import type { UpdateEngine, UpdateEngineEvents } from "../updateEngine.ts"
import { comparer } from "../versionMinimale.ts"
import { download } from "./download.ts"
import type { EndingProcess, Installation } from "./installation.ts"
import { feedName, readRelease, type Release } from "./release.ts"

/** The exit code by which the launcher knows that it must start the application again. */
const START_AGAIN = 75

export interface EngineSurroundings {
  feed: { address: string; publicKey: KeyObject }
  installation: Installation
  versionInstallee: string
  host: EndingProcess
  quit(): void
  /** How long the server may stay silent, in milliseconds. */
  patience?: number
}

/** Puts new versions beside the running one, and switches over to the last of them when the process ends. */
export function createUpdateEngine(surroundings: EngineSurroundings): UpdateEngine {
  const { feed, installation, versionInstallee, host, patience = 30_000 } = surroundings
  const events = new EventEmitter<UpdateEngineEvents>()
  let isReceiving = false
  let ready: string | null = null
  let mustStartAgain = false

  async function check(): Promise<void> {
    // A check during a download ends without any event, not even `checking`.
    if (isReceiving) return
    events.emit("checking")
    const release = await readFeed()
    // With 1.1.0 installed, a feed that names 1.1.0 or 1.0.0 ends here: a signed but older release
    // is no way back.
    if (comparer(release.version, versionInstallee) <= 0) return void events.emit("upToDate")
    events.emit("available", release.version)
    if (release.version === ready) events.emit("downloaded", ready)
    else void receive(release)
  }

  // One limit covers the whole exchange, the body included, whereas a download may last as long as
  // data keeps coming.
  async function readFeed(): Promise<Release> {
    try {
      const answer = await fetch(`${feed.address}/${feedName()}.json`, {
        cache: "no-store",
        signal: AbortSignal.timeout(patience),
      })
      // `fetch` resolves for a 404 or a 500 too, so the status has to be looked at before the
      // body.
      if (!answer.ok) throw new Error(`Le serveur des mises à jour répond ${answer.status}.`)
      return readRelease(await answer.text(), feed.publicKey)
    } catch (error) {
      throw networkReason(error)
    }
  }

  // Failures leave as an `error` event, because `check` doesn't wait for this and couldn't pass
  // them on.
  async function receive(release: Release): Promise<void> {
    const { version, file } = release
    isReceiving = true
    try {
      await installation.receive(version, async (folder) => {
        const archive = join(folder, "package")
        await download(new URL(`${feed.address}/${file}`), archive, release, {
          patience,
          onProgress: tellProgress(),
        })
        const { extract } = await import("tar")
        // `strict` turns tar's warnings into errors. Without it, an entry with `..` in its path
        // would be skipped and the rest installed.
        await extract({ file: archive, cwd: folder, strict: true })
        // This folder becomes the version itself, so the archive must not stay in it.
        await rm(archive)
      })
      // Set only after the folder has its final name, since the exit may switch to `ready` at any
      // moment from here on.
      ready = version
      events.emit("downloaded", version)
    } catch (error) {
      events.emit("error", networkReason(error))
    } finally {
      isReceiving = false
    }
  }

  /** Each step of a hundredth, once: every one of them goes to every window. */
  function tellProgress(): (percentage: number) => void {
    // Starting from 0, the values 0.4, 1.2, 1.9 and 2 tell only 1 and 2.
    let told = 0
    return (percentage) => {
      if (Math.floor(percentage) === told) return
      told = Math.floor(percentage)
      events.emit("progress", told)
    }
  }

  // Node waits for nothing asynchronous in an `exit` listener, so the switch has to be done when
  // this returns.
  host.once("exit", () => {
    if (mustStartAgain) host.exitCode = START_AGAIN
    try {
      if (ready) installation.switchTo(ready)
    } catch (error) {
      logError(`version ${ready} non installée : ${errorMessage(error)}`)
    }
  })

  return Object.assign(events, {
    check,
    quitAndInstall() {
      if (!ready) throw new Error("Aucune version n’est prête à être installée.")
      // Set before `quit`, which may bring the exit about at once.
      mustStartAgain = true
      surroundings.quit()
    },
  })
}

/** `fetch` says that it failed, and why only in its cause. */
function networkReason(error: unknown): unknown {
  // The message of a cause can be empty; its code, such as ECONNREFUSED, is then what is left to
  // tell. An error without a cause passes unchanged.
  const cause = (error as Error).cause as NodeJS.ErrnoException | undefined
  return cause ? new Error(cause.message || cause.code, { cause }) : error
}
