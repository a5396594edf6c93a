import { deploymentSettings } from "../access/deploymentSettings.ts"
import type { HostedClient } from "../access/hostedClient.ts"

function openInBrowser(address: string): void {
  window.open(address, "_blank", "noopener,noreferrer")
}

/** Lets a new user who asked for it link the sign-up to an earlier visit of the public site. Never gets in the way. */
export async function openSignupAttribution(
  client: Pick<HostedClient, "callProcedure">,
  open: (address: string) => void = openInBrowser,
  attributionUrl: string = deploymentSettings.attributionUrl,
): Promise<void> {
  try {
    const request = await client.callProcedure("orvel_start_signup_attribution", AbortSignal.timeout(3_000))
    if (typeof request === "string" && /^[0-9a-f]{64}$/.test(request))
      open(`${attributionUrl}#request=${request}`)
  } catch {
    // The sign-up itself is done.
  }
}
