/**
 * Lays the application out as it is installed, under build/: the pages, the bundled desktop process, and the resources
 * with the local backend. Only what changed since the last build is made again.
 */
import { createHash } from "node:crypto"
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs"
import { join, resolve } from "node:path"
import { fileURLToPath } from "node:url"
import type { InlineConfig } from "vite"

export const ROOT = resolve(fileURLToPath(import.meta.url), "../..")
export const BUILD = join(ROOT, "build")

interface Target {
  name: string
  sources: string[]
  /** What must stand for the target to count as built. */
  output: string
  make(): Promise<void>
}

const TARGETS: Target[] = [
  {
    name: "interface",
    sources: ["interface", "common", "package-lock.json"],
    output: "interface/index.html",
    make: () => buildPages(),
  },
  {
    name: "backend",
    sources: ["backend", "common", "runtime/browser", "runtime/printing", "package-lock.json"],
    output: "resources/api-standalone/apps/api/server.js",
    make: () =>
      bundle("resources/api-standalone/apps/api", {
        server: "backend/server.ts",
        readerProcess: "backend/agent/documents/readerProcess.ts",
      }),
  },
  {
    name: "shell",
    sources: ["shell", "runtime", "packages", "common", "package-lock.json"],
    output: "shell/main.js",
    make: () => bundle("shell", { main: "shell/main.ts" }),
  },
]

/** The pages with the examples of their shared parts (`#/kit`), which no user is given. */
const EXAMPLES: Target = {
  name: "examples",
  sources: TARGETS[0]!.sources,
  output: "examples/index.html",
  make: () => buildPages({ mode: "examples", build: { outDir: join(BUILD, "examples") } }),
}

export async function buildPages(options: InlineConfig = {}): Promise<void> {
  const { build } = await import("vite")
  const environment = process.env.NODE_ENV
  // A test run names its own, and would get the slow pages of development.
  process.env.NODE_ENV = "production"
  try {
    await build({ configFile: join(ROOT, "interface/vite.config.ts"), logLevel: "warn", ...options })
  } finally {
    if (environment === undefined) delete process.env.NODE_ENV
    else process.env.NODE_ENV = environment
  }
}

/** Native parts stay packages of their own, found in node_modules beside the bundle. */
const KEPT_OUTSIDE = [/^@napi-rs\//]

/** Each entry becomes a script of that name. */
async function bundle(folder: string, entries: Record<string, string>): Promise<void> {
  const { build } = await import("rolldown")
  const output = join(BUILD, folder)
  rmSync(output, { recursive: true, force: true })
  await build({
    input: entries,
    cwd: ROOT,
    platform: "node",
    external: KEPT_OUTSIDE,
    logLevel: "warn",
    output: { dir: output, format: "esm", entryFileNames: "[name].js", chunkFileNames: "[name]-[hash].js" },
  })
  writeFileSync(join(output, "package.json"), '{ "type": "module" }\n')
}

function fingerprint(sources: string[]): string {
  const hash = createHash("sha256")
  const visit = (path: string) => {
    if (!existsSync(path)) return
    const about = statSync(path)
    if (about.isDirectory()) for (const name of readdirSync(path).sort()) visit(join(path, name))
    else if (!/\.test\.tsx?$/.test(path)) hash.update(`${path}\0${about.size}\0${about.mtimeMs}\n`)
  }
  for (const source of sources) visit(join(ROOT, source))
  return hash.digest("hex")
}

async function buildIfChanged(target: Target): Promise<void> {
  const stamp = join(BUILD, `.${target.name}.stamp`)
  const wanted = fingerprint(target.sources)
  const isCurrent =
    existsSync(join(BUILD, target.output)) && existsSync(stamp) && readFileSync(stamp, "utf8") === wanted
  if (isCurrent) return
  const started = performance.now()
  mkdirSync(BUILD, { recursive: true })
  await target.make()
  writeFileSync(stamp, wanted)
  console.error(`${target.name} : construit en ${((performance.now() - started) / 1000).toFixed(1)} s`)
}

export async function buildChanged(): Promise<void> {
  for (const target of TARGETS) await buildIfChanged(target)
  const configuration = process.env.ORVEL_CLOUD_CONFIG
  if (configuration) cpSync(configuration, join(BUILD, "resources/cloud-config.generated.json"))
}

export async function buildExamples(): Promise<void> {
  await buildIfChanged(EXAMPLES)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildChanged()
