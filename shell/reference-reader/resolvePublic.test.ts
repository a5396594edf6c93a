/*
 * Checks which addresses resolvePublic admits and which it refuses, with a fixed table in place of
 * DNS so that the results don't depend on a network. One set of cases expects a target with the
 * address to connect to, the other a rejection with a given message. Address literals skip the
 * lookup, so only hosts given by name can reach the table.
 */
import { expect, it } from "vitest"
import { resolvePublic } from "./resolvePublic.ts"

/**
 * The message tells which check refused: NOT_WEB comes first, HOST next, and PRIVATE last, once
 * the addresses are known.
 */
const PRIVATE = "Adresse réseau privée ou réservée refusée."
const HOST = "Hôte privé refusé."
const NOT_WEB = "URL publique HTTP(S) requise."

/** What each name leads to. */
const NAMES: Record<string, string[]> = {
  "exemple.fr": ["203.0.114.7", "2606:4700::6810:85e5"],
  "mixte.fr": ["203.0.114.7", "192.168.1.1"],
  "piege.fr": ["169.254.169.254"],
  "zone.fr": ["fe80::1%2"],
  "vide.fr": [],
}
/**
 * A case with a new name needs its entry in NAMES, unless the name itself is refused before the
 * lookup.
 */
const resolve = (address: string) => resolvePublic(address, async (name) => NAMES[name]!)

it.each([
  ["http://exemple.fr/norme?page=2", "203.0.114.7"],
  ["https://EXEMPLE.fr:80/", "203.0.114.7"],
  ["https://exemple.fr./", "203.0.114.7"],
  ["https://172.32.0.1/", "172.32.0.1"],
  ["https://100.128.0.1/", "100.128.0.1"],
  ["https://223.255.255.255/", "223.255.255.255"],
  ["https://[2606:4700::1111]/", "2606:4700::1111"],
  ["https://[::ffff:8.8.8.8]/", "::ffff:808:808"],
])("admits %s", async (address, connection) => {
  // Of several addresses the first is kept, and an IPv6 literal loses its brackets.
  expect(await resolve(address)).toEqual({ url: new URL(address), address: connection })
})

// One private address is enough to refuse mixte.fr, although its first one is public. For vide.fr,
// `every` holds on the empty list, so it is the missing address that refuses it.
it.each([
  // The machine itself, in every spelling that browsers understand.
  ["http://127.0.0.1/", PRIVATE],
  ["http://127.1/", PRIVATE],
  ["http://2130706433/", PRIVATE],
  ["http://0x7f000001/", PRIVATE],
  ["http://0177.0.0.1/", PRIVATE],
  ["http://127.0.0.1./", PRIVATE],
  ["http://①②⑦.⓪.⓪.①/", PRIVATE],
  ["http://0/", PRIVATE],
  ["http://[::]/", PRIVATE],
  ["http://[::1]/", PRIVATE],
  ["http://[::ffff:127.0.0.1]/", PRIVATE],
  ["http://[::ffff:7f00:1]/", PRIVATE],
  ["http://[::127.0.0.1]/", PRIVATE],
  ["http://[::ffff:0:127.0.0.1]/", PRIVATE],
  ["http://[64:ff9b::127.0.0.1]/", PRIVATE],
  ["http://[64:ff9b:1::127.0.0.1]/", PRIVATE],
  ["http://[2002:7f00:1::]/", PRIVATE],
  ["http://[2001:0:7f00:1::]/", PRIVATE],
  // Its neighbours, the cloud it runs in, and what belongs to nobody.
  ["http://10.1.2.3/", PRIVATE],
  ["http://100.64.0.1/", PRIVATE],
  ["http://169.254.169.254/latest/meta-data", PRIVATE],
  ["http://168.63.129.16/machine?comp=goalstate", PRIVATE],
  ["http://172.31.255.255/", PRIVATE],
  ["http://192.0.0.192/", PRIVATE],
  ["http://192.168.0.1/", PRIVATE],
  ["http://198.19.0.1/", PRIVATE],
  ["http://224.0.0.251/", PRIVATE],
  ["http://255.255.255.255/", PRIVATE],
  ["http://[fd00:ec2::254]/", PRIVATE],
  ["http://[fe80::1]/", PRIVATE],
  ["http://[fec0::1]/", PRIVATE],
  ["http://[ff02::1]/", PRIVATE],
  ["http://[2001:db8::1]/", PRIVATE],
  ["http://piege.fr/", PRIVATE],
  ["http://mixte.fr/", PRIVATE],
  ["http://zone.fr/", PRIVATE],
  ["http://vide.fr/", PRIVATE],
  ["http://LocalHost/", HOST],
  ["http://localhost./", HOST],
  ["http://a.localhost/", HOST],
  ["http://imprimante.local/", HOST],
  ["http://imprimante.local./", HOST],
  ["http://metadata.google.internal/", HOST],
  ["http://instance-data/", HOST],
  ["http://exemple.fr:8080/", NOT_WEB],
  ["http://claire@exemple.fr/", NOT_WEB],
  ["http://:secret@exemple.fr/", NOT_WEB],
  ["file:///etc/passwd", NOT_WEB],
  ["ftp://exemple.fr/", NOT_WEB],
  ["norme", "Invalid URL"],
])("refuses %s", async (address, message) => {
  await expect(resolve(address)).rejects.toThrow(message)
})
