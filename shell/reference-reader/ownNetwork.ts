import { BlockList, isIP } from "node:net"
import { networkInterfaces } from "node:os"

/**
 * Whether an address is this machine's or a neighbour's: some networks give their machines public addresses. Looked up
 * each time, as a laptop changes networks.
 */
export function isOwnNetwork(ip: string, interfaces = networkInterfaces()): boolean {
  const own = new BlockList()
  for (const { cidr } of Object.values(interfaces).flatMap((addresses) => addresses ?? [])) {
    const [network = "", length] = cidr?.split("/") ?? []
    if (cidr) own.addSubnet(network, Number(length), isIP(network) === 4 ? "ipv4" : "ipv6")
  }
  return own.check(ip, isIP(ip) === 4 ? "ipv4" : "ipv6")
}
