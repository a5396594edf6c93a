import { writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { identityKeys, originePrompts, type CloudConfig } from "./cloudConfig.ts"
import { readAnthropicKey } from "./modelKey.ts"
import { drawRunSecrets } from "./runSecrets.ts"
import { serverEnv } from "./serverEnv.ts"

const GATEWAY = "https://passerelle.exemple"

function environment(cloud: CloudConfig, inherited: NodeJS.ProcessEnv = {}) {
  return serverEnv({
    inherited,
    application: createFakeRuntime({ version: "1.2.3" }).application,
    port: 3107,
    secrets: drawRunSecrets(),
    cloud,
    programs: { officecli: null, python: "/usr/bin/python3", pythonPlans: null },
    modelKey: "",
    referenceEnv: {},
  })
}

it("overrides what it names, and passes on the rest of what it inherited", () => {
  const inherited = {
    NODE_ENV: "test",
    ORVEL_LLM_MODE: "direct",
    OFFICECLI_BIN: "/inconnu",
    CRON_SECRET: "c",
    HOME: "/h",
  }
  expect(environment({}, inherited)).toMatchObject({
    NODE_ENV: "production",
    ORVEL_LLM_MODE: "proxy",
    OFFICECLI_BIN: "/inconnu",
    ORVEL_PYTHON_BIN: "/usr/bin/python3",
    CRON_SECRET: "c",
    HOME: "/h",
    PORT: "3107",
    ORVEL_APP_VERSION: "1.2.3",
  })
})

it("admits the application's own pages, and never the origin « null »", () => {
  const { ALLOWED_ORIGINS, CORS_ORIGINS } = environment({})
  expect(ALLOWED_ORIGINS).toBe("http://localhost:3107,http://127.0.0.1:3107,file://")
  expect(CORS_ORIGINS).toBe(ALLOWED_ORIGINS)
})

it("sends keys and tokens to the deployment's gateway or nowhere, whatever was inherited", () => {
  const addresses = [
    "ANTHROPIC_BASE_URL",
    "ORVEL_PROXY_URL",
    "ORVEL_PROMPTS_URL",
    "ORVEL_BACKEND_URL",
    "SANDBOX_CLOUD_URL",
  ]
  const inherited = Object.fromEntries(addresses.map((key) => [key, "https://ailleurs.exemple"]))
  const read = (cloud: CloudConfig) => addresses.map((key) => environment(cloud, inherited)[key])
  expect(read({})).toEqual(addresses.map(() => undefined))
  expect(read({ gatewayOrigin: GATEWAY })).toEqual(
    ["/llm/v1", "/db", "", "", "/sandbox"].map((path) => GATEWAY + path),
  )
})

it.each([
  [`${GATEWAY}/essai-2`, `${GATEWAY}/essai-2`],
  [`${GATEWAY}/essai/`, GATEWAY],
  [`${GATEWAY}/a/b`, GATEWAY],
  [`${GATEWAY}/Essai`, GATEWAY],
  [`${GATEWAY}.ailleurs.exemple/essai`, GATEWAY],
  ["https://ailleurs.exemple/essai", GATEWAY],
  [undefined, GATEWAY],
])("fetches the prompts named by %s from %s", (promptsUrl, origin) => {
  expect(originePrompts({ gatewayOrigin: GATEWAY, promptsUrl })).toBe(origin)
})

it("gives the identity service's address and token together or not at all", () => {
  const keys = { NEXT_PUBLIC_SUPABASE_URL: "https://i.exemple", NEXT_PUBLIC_SUPABASE_ANON_KEY: "public" }
  expect(identityKeys({}, { supabaseUrl: "https://i.exemple", supabaseAnonKey: "public" })).toEqual(keys)
  expect(identityKeys(keys, { supabaseUrl: "https://autre.exemple" })).toEqual(keys)
  expect(identityKeys({}, { supabaseUrl: "https://i.exemple" })).toEqual({})
})

it.each([
  { name: "encrypted", keychain: true, encrypted: true, key: "clé-du-modèle" },
  { name: "encrypted, without the keychain", keychain: false, encrypted: true, key: "" },
  { name: "in plain text", keychain: false, encrypted: false, key: "sk-ant-1\n" },
])("reads the key of a file $name", ({ keychain, encrypted, key }) => {
  const folder = temporaryFolder()
  const bytes = encrypted ? createFakeRuntime().protectedStorage.encrypt("clé-du-modèle") : "sk-ant-1\n"
  writeFileSync(join(folder, "anthropic.key"), bytes)
  expect(readAnthropicKey({}, folder, createFakeRuntime({ keychain }).protectedStorage)).toBe(key)
})
