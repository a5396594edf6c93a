/**
 * `npm run package`: lays the version of package.json out as it is installed on this kind of machine, under
 * build/packages/, and announces it in the feed to publish, build/packages/updates/.
 *
 * `ORVEL_UPDATE_KEY` names the private key that signs the feed, an Ed25519 key in PEM. `ORVEL_CLOUD_CONFIG` names the
 * deployment's settings: updates are looked for under their `gatewayOrigin`.
 */
import { createHash, createPrivateKey, createPublicKey, generateKeyPairSync, sign } from "node:crypto"
import {
  copyFileSync,
  cpSync,
  createReadStream,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs"
import { join } from "node:path"
import { pipeline } from "node:stream/promises"
import { create } from "tar"
import type { UpdateSettings } from "#shell/updates/engine/openUpdateEngine.ts"
import { feedName, signedText, type Release } from "#shell/updates/engine/release.ts"
import packageDescription from "../package.json" with { type: "json" }
import { BUILD, buildChanged, readCloudConfiguration, ROOT } from "./build.ts"

const { version } = packageDescription
const packages = join(BUILD, "packages")
const updates = join(packages, "updates")
const name = `orvel-${version}-${feedName()}`
const isWindows = process.platform === "win32"

function readSigningKey() {
  const chosen = process.env.ORVEL_UPDATE_KEY
  if (chosen) return createPrivateKey(readFileSync(chosen))
  const testKey = join(packages, "test-key.pem")
  if (!existsSync(testKey)) {
    const { privateKey } = generateKeyPairSync("ed25519")
    writeFileSync(testKey, privateKey.export({ format: "pem", type: "pkcs8" }), { mode: 0o600 })
  }
  console.error(`ORVEL_UPDATE_KEY n’est pas donné : signé avec la clé d’essai ${testKey}`)
  return createPrivateKey(readFileSync(testKey))
}

/** One version, whole: it shares nothing with the others. */
function layOutVersion(folder: string, settings: UpdateSettings): void {
  for (const part of ["shell", "interface", "resources"])
    cpSync(join(BUILD, part), join(folder, part), { recursive: true })
  writeFileSync(join(folder, "resources/cloud-config.generated.json"), JSON.stringify(settings))
  // `npm run` puts the project's own Node first.
  copyFileSync(process.execPath, join(folder, isWindows ? "node.exe" : "node"))
  // The one native package that the bundles leave outside and use; the other only draws, which nobody asks for.
  const natives = "node_modules/@napi-rs"
  for (const native of readdirSync(join(ROOT, natives)).filter((name) => name.startsWith("keyring")))
    cpSync(join(ROOT, natives, native), join(folder, natives, native), { recursive: true })
}

async function packVersion(folder: string): Promise<Omit<Release, "signature">> {
  const file = `${name}.tar.zst`
  const archive = join(updates, file)
  await create({ file: archive, cwd: folder, portable: true, strict: true, zstd: true }, readdirSync(folder))
  const hash = createHash("sha512")
  await pipeline(createReadStream(archive), hash)
  return { version, file, size: statSync(archive).size, sha512: hash.digest("hex") }
}

// The desktop process carries its version, and is built anew for it.
rmSync(join(BUILD, ".shell.stamp"), { force: true })
await buildChanged()

mkdirSync(updates, { recursive: true })
const privateKey = readSigningKey()
const publicKey = createPublicKey(privateKey).export({ format: "der", type: "spki" }).toString("base64")

const installation = join(packages, name)
const folder = join(installation, "versions", version)
rmSync(installation, { recursive: true, force: true })
layOutVersion(folder, { ...readCloudConfiguration(), updatePublicKey: publicKey })
const launcher = join(installation, isWindows ? "orvel.cmd" : "orvel")
copyFileSync(join(ROOT, "shell/updates/launcher", isWindows ? "orvel.cmd" : "orvel.sh"), launcher)
writeFileSync(join(installation, "version"), `${version}\n`)

const release = await packVersion(folder)
const signature = sign(null, signedText(release), privateKey).toString("base64")
writeFileSync(join(updates, `${feedName()}.json`), JSON.stringify({ ...release, signature }, null, 2))
console.log(`${launcher}\n${join(updates, release.file)}`)
