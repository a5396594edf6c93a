import { BlockList, isIP } from "node:net"

const REFUSED_RANGES = [
  "0.0.0.0/8", // this network
  "10.0.0.0/8", // private
  "100.64.0.0/10", // between a provider and its customers
  "127.0.0.0/8", // this machine
  "169.254.0.0/16", // link-local, where clouds answer about their machines
  "168.63.129.16/32", // where Azure, alone, answers about its machines under a public number
  "172.16.0.0/12", // private
  "192.168.0.0/16", // private
  "192.0.0.0/24", // protocol assignments
  "198.18.0.0/15", // benchmarking
  "224.0.0.0/3", // multicast, reserved, broadcast
  "::/96", // unspecified, this machine, IPv4-compatible
  "::ffff:0:0:0/96", // translated to IPv4
  "64:ff9b::/96", // translated to IPv4
  "64:ff9b:1::/48", // translated to IPv4 by the local network
  "2002::/16", // 6to4
  "2001::/32", // Teredo
  "fc00::/7", // unique local
  "fe80::/10", // link-local
  "fec0::/10", // site-local
  "ff00::/8", // multicast
  "2001:db8::/32", // documentation
]

const refused = new BlockList()
for (const range of REFUSED_RANGES) {
  const [network = "", length] = range.split("/")
  refused.addSubnet(network, Number(length), isIP(network) === 4 ? "ipv4" : "ipv6")
}

/** Whether an address belongs to the public internet. An IPv6 address that maps an IPv4 one is judged as both. */
export function publicIP(ip: string): boolean {
  const version = isIP(ip)
  // An address with a zone is of a local link, and the list can't read it.
  if (version === 0 || ip.includes("%")) return false
  return !refused.check(ip, version === 4 ? "ipv4" : "ipv6")
}
