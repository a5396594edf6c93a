import type { RunningBrowser } from "../browser/launchBrowser.ts"
import { launchTemporaryBrowser } from "../browser/temporaryBrowser.ts"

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
  const browser = launchTemporaryBrowser({ purpose: "lecture", switches: CUT_OFF_SWITCHES })
  running.add(browser)
  void browser.ended.then(() => running.delete(browser))
  return browser
}

/** Resolves once nothing of them is left. */
export async function endIsolatedBrowsers(): Promise<void> {
  await Promise.all([...running].map((browser) => browser.close()))
}
