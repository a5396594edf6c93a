import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { findBrowser } from "../browser/findBrowser.ts"
import { launchBrowser, type RunningBrowser } from "../browser/launchBrowser.ts"

/**
 * Requests are answered for the page one by one, but sockets, peer connections and guesses of what comes next are not
 * requests: whatever the browser tries by itself meets a proxy that doesn't exist, under names that nobody resolves.
 */
const CUT_OFF_SWITCHES = [
  "--proxy-server=http://aucun.invalid:9",
  "--proxy-bypass-list=<-loopback>",
  "--host-resolver-rules=MAP * ~NOTFOUND",
  // Two names of one switch, older and newer.
  "--force-webrtc-ip-handling-policy=disable_non_proxied_udp",
  "--webrtc-ip-handling-policy=disable_non_proxied_udp",
  // No search for screens on the local network, and a site without HTTPS stays readable.
  "--disable-features=MediaRouter,HttpsUpgrades",
  "--deny-permission-prompts",
  "--mute-audio",
]

const running = new Set<RunningBrowser>()

/** Starts a browser for one page of a stranger's. It reaches no network and leaves nothing on the disk. */
export function launchIsolatedBrowser(): RunningBrowser {
  const executable = findBrowser()
  const profile = mkdtempSync(join(tmpdir(), "orvel-lecture-"))
  const browser = launchBrowser({ executable, profile, headless: true, switches: CUT_OFF_SWITCHES })
  running.add(browser)
  void browser.ended.then(() => {
    running.delete(browser)
    rmSync(profile, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
  })
  return browser
}

/** Resolves once nothing of them is left. */
export async function endIsolatedBrowsers(): Promise<void> {
  await Promise.all([...running].map((browser) => browser.close()))
}
