/**
 * Lays the application out as it is installed, under build/: the pages, the bundled desktop process, and the resources
 * with the local backend. Only what changed since the last build is made again.
 */
import { createHash } from "node:crypto"
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs"
import { join, resolve } from "node:path"
import { fileURLToPath } from "node:url"
import type { InlineConfig } from "vite"

export const ROOT = resolve(fileURLToPath(import.meta.url), "../..")
export const BUILD = join(ROOT, "build")

interface Target {
  name: string
  sources: string[]
  /** What of the environment enters the result. */
  settings?(): Record<string, string | undefined>
  /** What must stand for the target to count as built. */
  output: string
  make(): Promise<void>
}

const TARGETS: Target[] = [
  {
    name: "interface",
    sources: ["interface", "common", "package-lock.json"],
    settings: pageSettings,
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
        demoProcess: "backend/demo/demoProcess.ts",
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
  settings: pageSettings,
  output: "examples/index.html",
  make: () => buildPages({ mode: "examples", build: { outDir: join(BUILD, "examples") } }),
}

const PAGE_SETTINGS = [
  "interface/foundation/access/deploymentSettings.ts",
  "interface/foundation/bridge/buildConfiguration.ts",
]

/** The settings that the pages name. */
function pageSettings(): Record<string, string | undefined> {
  const { supabaseUrl, supabaseAnonKey } = readCloudConfiguration()
  const names = PAGE_SETTINGS.flatMap(
    (file) => readFileSync(join(ROOT, file), "utf8").match(/ORVEL_\w+/g) ?? [],
  )
  return {
    ...Object.fromEntries(names.map((name) => [name, process.env[name]])),
    ORVEL_IDENTITY_URL: supabaseUrl,
    ORVEL_IDENTITY_ANONYMOUS_TOKEN: supabaseAnonKey,
  }
}

/** The deployment's addresses. Pages and backend know the same identity service, whichever way it was given. */
export function readCloudConfiguration(): Record<string, string | undefined> {
  const { ORVEL_CLOUD_CONFIG: file, ORVEL_IDENTITY_URL, ORVEL_IDENTITY_ANONYMOUS_TOKEN } = process.env
  return {
    ...(ORVEL_IDENTITY_URL && { supabaseUrl: ORVEL_IDENTITY_URL }),
    ...(ORVEL_IDENTITY_ANONYMOUS_TOKEN && { supabaseAnonKey: ORVEL_IDENTITY_ANONYMOUS_TOKEN }),
    ...(file && (JSON.parse(readFileSync(file, "utf8")) as Record<string, string>)),
  }
}

export async function buildPages(options: InlineConfig = {}): Promise<void> {
  const { build } = await import("vite")
  // A test run has a `NODE_ENV` of its own, and would get the slow pages of development.
  const restore = changeEnvironment({ ...pageSettings(), NODE_ENV: "production" })
  try {
    await build({ configFile: join(ROOT, "interface/vite.config.ts"), logLevel: "warn", ...options })
  } finally {
    restore()
  }
}

/** Answers what puts the variables back. */
function changeEnvironment(variables: Record<string, string | undefined>): () => void {
  const before = Object.fromEntries(Object.keys(variables).map((name) => [name, process.env[name]]))
  const set = (values: typeof variables) => {
    for (const [name, value] of Object.entries(values))
      if (value === undefined) delete process.env[name]
      else process.env[name] = value
  }
  set(variables)
  return () => set(before)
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

function fingerprint({ sources, settings }: Target): string {
  const hash = createHash("sha256").update(JSON.stringify(settings?.() ?? {}))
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
  const wanted = fingerprint(target)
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
  writeFileSync(
    join(BUILD, "resources/cloud-config.generated.json"),
    JSON.stringify(readCloudConfiguration()),
  )
}

export async function buildExamples(): Promise<void> {
  await buildIfChanged(EXAMPLES)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildChanged()
