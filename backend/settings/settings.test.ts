/*
 * Drives the settings routes by calls to a started service, as a page would, and reads back what
 * was kept. Each test starts its own service and relies on what its earlier calls saved, so the
 * order of calls within a test matters.
 */
import { expect, test } from "vitest"
import { startTestService } from "#backend/testing/testService.ts"

/**
 * Twelve bytes are enough: the logo route accepts them and serves them back as image/png, though
 * the call names no type.
 */
const PNG = Buffer.from("89504e470d0a1a0a0000000d", "hex")

test("a patch of the profile is answered by the whole record", async () => {
  const { call } = await startTestService()
  await call("PUT", "/api/moex/profile", { name: " Anne Martin ", posture: "MOE" })
  // The name is not sent and stays, trimmed; the phone is sent as null and becomes an empty
  // string.
  const { body } = await call("PUT", "/api/moex/profile", { fonction: "Architecte", phone: null })
  expect(body).toEqual({
    name: "Anne Martin",
    fonction: "Architecte",
    emailPro: "",
    phone: "",
    formulePolitesse: "",
    posture: "MOE",
    email: "",
  })
  // The call gives no posture: the new project takes it from the profile.
  expect((await call("POST", "/api/moex/projects", { name: "Halle" })).body.posture).toBe("MOE")
})

test("a refusal names the fields of the identity to correct", async () => {
  const { call } = await startTestService()
  const { status, body } = await call("PUT", "/api/org/cabinet", { siret: "123", email: "x", ville: "Tours" })
  expect(status).toBe(422)
  expect(body.details.map(({ path }: { path: string[] }) => path[0]).sort()).toEqual(["email", "siret"])
  // One bad field refuses the whole patch, so the valid town was not kept either.
  expect((await call("GET", "/api/org/cabinet")).body.ville).toBe("")
  const saved = await call("PUT", "/api/org/cabinet", { siret: "123 456 789 00012", email: "", siteWeb: "" })
  expect(saved.body).toMatchObject({ siret: "123 456 789 00012", peutModifier: true, aLogo: false })
})

test("the logo is kept, served and removed, and only an image is one", async () => {
  const { call } = await startTestService()
  const send = (bytes: Buffer) => call("PUT", "/api/org/cabinet/logo", { base64: bytes.toString("base64") })
  expect((await send(Buffer.from("GIF89a"))).body.error).toBe("Logo : PNG, JPEG ou WebP uniquement.")
  // It starts like the accepted image, so its size alone gets it refused.
  expect((await send(Buffer.concat([PNG, Buffer.alloc(512 * 1024)]))).status).toBe(413)
  expect((await send(PNG)).status).toBe(200)
  expect((await call("GET", "/api/org/cabinet")).body.aLogo).toBe(true)
  const logo = await call("GET", "/api/org/cabinet/logo")
  expect([logo.headers.get("content-type"), logo.body]).toEqual(["image/png", PNG])
  await call("DELETE", "/api/org/cabinet/logo")
  expect((await call("GET", "/api/org/cabinet/logo")).status).toBe(404)
})
