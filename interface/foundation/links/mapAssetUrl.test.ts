/*
 * Pins what `mapAssetUrl` makes of an address: local paths become requests to the host, while
 * other addresses, and a path whose `%` cannot be decoded, come back unchanged.
 */
import { expect, test } from "vitest"
import { mapAssetUrl } from "./mapAssetUrl.ts"

test.each([
  ["orvel-asset://asset/%2FC%3A%2FUsers%2Fa%20b.png", "/api/ext-asset?path=C%3A%2FUsers%2Fa%20b.png"],
  ["file:///srv/logo.png", "/api/ext-asset?path=%2Fsrv%2Flogo.png"],
  ["file:///C:/x/logo.png", "/api/ext-asset?path=C%3A%2Fx%2Flogo.png"],
  ["file:///100%.png", "file:///100%.png"],
  ["https://atelier.example/logo.png", "https://atelier.example/logo.png"],
  ["🏗️", "🏗️"],
  ["", ""],
])("%s is shown from %s", (address, shown) => {
  expect(mapAssetUrl(address)).toBe(shown)
})
