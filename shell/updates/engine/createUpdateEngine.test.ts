/*
 * Runs the update engine against a real HTTP server on the loopback address and a real
 * installation in a temporary folder. `packageOf` and `announce` make a package and its signed
 * description, `install` serves them and wires the engine, and its `outcome` turns the engine's
 * events into one string. The table of failures checks that the folder is as it was before; the
 * last test follows a version from the feed to the pointer file.
 */
import { createHash, generateKeyPairSync, sign } from "node:crypto"
import { EventEmitter, once } from "node:events"
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs"
import { createServer, type ServerResponse } from "node:http"
import type { AddressInfo } from "node:net"
import { join } from "node:path"
import { create, WriteEntry } from "tar"
import { expect, onTestFinished, test, vi } from "vitest"
import { temporaryFolder } from "../../testing/temporaryFolder.ts"
import { createUpdateEngine } from "./createUpdateEngine.ts"
import { findInstallation } from "./installation.ts"
import { feedName, signedText, type Release } from "./release.ts"

const { publicKey, privateKey } = generateKeyPairSync("ed25519")

async function packageOf(path: string): Promise<Buffer> {
  const archive = create({ preservePaths: true, gzip: true }, [new WriteEntry({ path }, "console.log(1)")])
  // `Response` serves here only to gather the stream of the archive into one buffer.
  return Buffer.from(await new Response(archive).arrayBuffer())
}

/**
 * `changes` go in before the signing, so a changed release still bears a valid signature and has
 * to be refused by another rule. The case of the wrong signature therefore alters the result of
 * this function instead.
 */
function announce(bytes: Buffer, changes: Partial<Release> = {}): Release {
  const sha512 = createHash("sha512").update(bytes).digest("hex")
  const release = { version: "1.1.0", file: "orvel.tar.gz", size: bytes.length, sha512, ...changes }
  return { signature: sign(null, signedText(release), privateKey).toString("base64"), ...release }
}

type Answer = string | Buffer | ((response: ServerResponse) => void)

/** Version 1.0.0, installed in a folder, before a feed. */
async function install(answers: Record<string, Answer>, patience = 60_000) {
  const asked: string[] = []
  const server = createServer((request, response) => {
    asked.push(request.url!)
    // A path without an answer gets a 404. A function may leave the response open, which is how a
    // silent server is played.
    const answer = answers[request.url!] ?? ((missing) => missing.writeHead(404).end())
    if (typeof answer === "function") answer(response)
    else response.end(answer)
  }).listen(0, "127.0.0.1")
  // The system chooses the port, so the address can be read only once the server listens.
  await once(server, "listening")
  onTestFinished(() => {
    // Connections that a test left hanging would keep the server from closing.
    server.closeAllConnections()
    server.close()
  })

  const root = temporaryFolder()
  const resources = join(root, "versions/1.0.0/resources")
  mkdirSync(resources, { recursive: true })
  writeFileSync(join(root, "version"), "1.0.0\n")
  const host = Object.assign(new EventEmitter(), { exitCode: 0 })
  // Quitting emits `exit` at once, so what the engine does at the exit is done by the time
  // `quitAndInstall` returns.
  const quit = vi.fn(() => void host.emit("exit"))
  const engine = createUpdateEngine({
    feed: { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, publicKey },
    installation: findInstallation(resources)!,
    versionInstallee: "1.0.0",
    host,
    quit,
    patience,
  })
  // The listeners are in place before any check begins. The first of the three events settles the
  // promise, and later ones change nothing.
  const outcome = new Promise<string>((resolve) => {
    engine.on("downloaded", (version) => resolve(version))
    engine.on("upToDate", () => resolve("à jour"))
    engine.on("error", (error) => resolve((error as Error).message))
  })
  return {
    engine,
    host,
    asked,
    /** How the check ends, or the download after it. */
    outcome: () =>
      engine.check().then(
        () => outcome,
        (error: Error) => error.message,
      ),
    // `outside` skips the pointer and `versions/`. A packed `../../outside`, unpacked in
    // `versions/.arriving`, would land in the root and show up here.
    onDisk: () => ({
      versions: readdirSync(join(root, "versions")),
      pointer: readFileSync(join(root, "version"), "utf8"),
      outside: readdirSync(root).filter((name) => !name.startsWith("version")),
    }),
  }
}

const FEED = `/${feedName()}.json`
const UNTOUCHED = { versions: ["1.0.0"], pointer: "1.0.0\n", outside: [] }

const good = await packageOf("shell/main.js")
const climbing = await packageOf("../../outside")
/**
 * Same length as the good package, with only the last byte overwritten: the size passes, and the
 * digest alone can refuse it.
 */
const altered = Buffer.from(good).fill(1, good.length - 1)
const silent = () => {}
/** Long enough for an answer that comes, on a busy machine too. */
const SHORT_PATIENCE = 2_000

// In the first three rows the feed is right and the package is not: nine bytes short, twice as
// long as announced, or different in one byte. The optional number at the end is the patience,
// kept short where the test has to wait for it to run out.
test.each<[string, Release | Answer, Answer, RegExp, number?]>([
  ["a truncated package", announce(good), good.subarray(0, -9), /abîmé/],
  ["a package that never ends", announce(good), Buffer.concat([good, good]), /abîmé/],
  ["a wrong digest", announce(good), altered, /abîmé/],
  ["a wrong signature", { ...announce(good), version: "1.2.0" }, good, /signature/],
  ["an older version", announce(good, { version: "0.9.0" }), good, /à jour/],
  ["the same version", announce(good, { version: "1.0.0" }), good, /à jour/],
  ["a version that climbs", announce(good, { version: "../../1.1.0" }), good, /illisible/],
  ["a package name that climbs", announce(good, { file: "../orvel.tar.gz" }), good, /illisible/],
  ["a packed file that climbs", announce(climbing), climbing, /contains '..'/],
  ["a missing package", announce(good), (response) => response.writeHead(404).end(), /404/],
  [
    "a package that stops coming",
    announce(good),
    (response) => response.write(good.subarray(9)),
    /timed out/,
    SHORT_PATIENCE,
  ],
  ["a feed that never answers", silent, good, /timeout/, SHORT_PATIENCE],
  ["a feed that hangs up", (response) => response.destroy(), good, /./],
  ["something else than a feed", "<html>", good, /./],
])("%s leaves the installation untouched", async (_case, feed, archive, reason, patience) => {
  // Only a release becomes JSON here. A buffer is an object too, hence the look for `version`.
  const content = typeof feed === "object" && "version" in feed ? JSON.stringify(feed) : feed
  const { outcome, host, onDisk } = await install({ [FEED]: content, "/orvel.tar.gz": archive }, patience)
  expect(await outcome()).toMatch(reason)
  // The exit must not move the pointer either, since no version became ready.
  host.emit("exit")
  expect(onDisk()).toEqual(UNTOUCHED)
  expect(host.exitCode).toBe(0)
})

test("puts the new version beside the running one, and switches over when the application quits", async () => {
  const answers = { [FEED]: JSON.stringify(announce(good)), "/orvel.tar.gz": good }
  const { engine, outcome, asked, host, onDisk } = await install(answers)
  const percentages: number[] = []
  engine.on("progress", (percentage) => percentages.push(percentage))
  expect(() => engine.quitAndInstall()).toThrow("Aucune version")
  expect(await outcome()).toBe("1.1.0")
  // One chunk holds the whole of this small package, so 100 is the only step told.
  expect(percentages).toEqual([100])
  expect(onDisk()).toEqual({ ...UNTOUCHED, versions: ["1.0.0", "1.1.0"] })

  // The version already waits, so the second check reads the feed again but doesn't ask for the
  // package again.
  await engine.check()
  expect(asked.filter((path) => path !== FEED)).toEqual(["/orvel.tar.gz"])

  engine.quitAndInstall()
  expect(onDisk().pointer).toBe("1.1.0\n1.0.0\n")
  expect(host.exitCode).toBe(75)
})
