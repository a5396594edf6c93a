/*
 * Checks addresses against a made-up list of interfaces, so that the result doesn't depend on the
 * machine.
 */
import type { NetworkInterfaceInfo } from "node:os"
import { expect, it } from "vitest"
import { isOwnNetwork } from "./ownNetwork.ts"

/**
 * The /28 spans .16 to .31: .30 is a neighbour, .32 isn't. A null range is skipped.
 */
const interfaces = {
  bureau: [{ cidr: "203.0.114.18/28" }, { cidr: "2a01:e0a:1:2::18/64" }, { cidr: null }],
} as unknown as Record<string, NetworkInterfaceInfo[]>

it.each([
  ["203.0.114.18", true],
  ["203.0.114.30", true],
  ["::ffff:203.0.114.18", true],
  ["203.0.114.32", false],
  ["2a01:e0a:1:2::18", true],
  ["2a01:e0a:1:2:a::1", true],
  ["2a01:e0a:1:3::18", false],
])("%s: %s", (ip, isOwn) => {
  expect(isOwnNetwork(ip, interfaces)).toBe(isOwn)
})
