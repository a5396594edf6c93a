/*
 * Gives the bridges their real clock and the addresses that they call, checked before use.
 */
import type { Clock, MailHosts } from "./provider.ts"

export const systemClock: Clock = {
  now: () => Date.now(),
  after(milliseconds, action) {
    const timer = setTimeout(action, milliseconds)
    // A pending timer alone does not keep the process running.
    timer.unref()
    return () => clearTimeout(timer)
  },
}

const PROVIDER_HOSTS: Omit<MailHosts, "gateway"> = {
  gmail: "https://gmail.googleapis.com",
  googleAuthorization: "https://accounts.google.com",
  googleUserInfo: "https://www.googleapis.com",
  graph: "https://graph.microsoft.com/v1.0",
  microsoftLogin: "https://login.microsoftonline.com",
}

/** Tokens travel to these hosts: only an encrypted connection, or this very machine, may carry them. */
export function mailHosts(chosen: Partial<MailHosts> & Pick<MailHosts, "gateway">): MailHosts {
  const hosts = { ...PROVIDER_HOSTS, ...chosen, gateway: chosen.gateway.replace(/\/+$/, "") }
  for (const address of Object.values(hosts)) {
    const { protocol, hostname } = new URL(address)
    if (protocol !== "https:" && hostname !== "127.0.0.1") {
      throw new Error(`Adresse refusée pour la messagerie, https attendu : ${address}`)
    }
  }
  return hosts
}
