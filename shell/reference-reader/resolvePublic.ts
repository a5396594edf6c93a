import { lookup } from "node:dns/promises"
import { isIP } from "node:net"
import { isOwnNetwork } from "./ownNetwork.ts"
import { publicIP } from "./publicIP.ts"

export interface PublicTarget {
  url: URL
  /** Where to connect, whatever the name leads to by then. */
  address: string
}

export type ResolveTarget = (raw: string) => Promise<PublicTarget>

/** Names under which clouds tell a machine about itself. */
const METADATA_HOSTS = ["metadata.google.internal", "instance-data"]

/** Admits what leads to the public web and nowhere else. The name is resolved here, once. */
export async function resolvePublic(
  raw: string,
  findAddresses: (name: string) => Promise<string[]> = lookUpAddresses,
): Promise<PublicTarget> {
  const url = new URL(raw)
  const isWeb = ["http:", "https:"].includes(url.protocol) && ["", "80", "443"].includes(url.port)
  if (!isWeb || url.username || url.password) throw new Error("URL publique HTTP(S) requise.")

  // The dot that may end a name changes nothing about where it leads.
  const host = url.hostname.replace(/^\[|\]$|\.$/g, "")
  if (/(^|\.)localhost$|\.local$/.test(host) || METADATA_HOSTS.includes(host))
    throw new Error("Hôte privé refusé.")

  const addresses = isIP(host) ? [host] : await findAddresses(host)
  const [address] = addresses
  const isPublic = addresses.every((found) => publicIP(found) && !isOwnNetwork(found))
  if (!address || !isPublic) throw new Error("Adresse réseau privée ou réservée refusée.")
  return { url, address }
}

async function lookUpAddresses(name: string): Promise<string[]> {
  return (await lookup(name, { all: true })).map(({ address }) => address)
}
