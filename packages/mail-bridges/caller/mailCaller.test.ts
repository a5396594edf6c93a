/*
 * Checks who gets past the bridges' caller test, and when a change of owner is announced. The
 * helper builds a caller with a known capability and owner; the refused cases then each alter one
 * header of a request that would be let in.
 */
import { describe, expect, it } from "vitest"
import { createMailCaller, type MailOwner } from "./mailCaller.ts"

const CAPABILITY = "c".repeat(32)
/**
 * The last characters are chosen for their encoding: the bytes of "é?>" end in a "+" in ordinary
 * base64 and in a "-" in base64url, so the two forms of the header differ.
 */
const OWNER: MailOwner = { userId: "u-é?>", tenantId: "cabinet" }
const OWNER_HEADER = Buffer.from('["cabinet","u-é?>"]').toString("base64url")

function caller({ capability = CAPABILITY, owner = OWNER as MailOwner | null } = {}) {
  const mailCaller = createMailCaller()
  // An empty capability is skipped because configuring it would throw; the caller then stays as it
  // was created.
  if (capability) mailCaller.configureMailCapability(capability)
  mailCaller.setMailOwner(owner)
  return mailCaller
}

describe("who may call the bridges", () => {
  const right = { "x-orvel-mail-capability": CAPABILITY, "x-orvel-mail-owner": OWNER_HEADER }

  it("lets in the holder of the capability, for the signed-in user", () => {
    expect(caller().isMailCallerAllowed({ headers: right })).toBe(true)
  })

  // The longer capability matters because timingSafeEqual throws on unequal lengths, so the
  // lengths must be compared first. The escaped bytes given to btoa are the UTF-8 form of "é",
  // which leaves only the alphabet and the padding wrong.
  it.each([
    ["no capability", { ...right, "x-orvel-mail-capability": undefined }],
    ["a longer capability", { ...right, "x-orvel-mail-capability": `${CAPABILITY}c` }],
    ["another capability", { ...right, "x-orvel-mail-capability": "d".repeat(32) }],
    ["no owner", { ...right, "x-orvel-mail-owner": undefined }],
    ["an owner in ordinary base64", { ...right, "x-orvel-mail-owner": btoa('["cabinet","u-\xc3\xa9?>"]') }],
    ["a padded owner", { ...right, "x-orvel-mail-owner": `${OWNER_HEADER}=` }],
    [
      "the ids in the other order",
      { ...right, "x-orvel-mail-owner": Buffer.from('["u-é?>","cabinet"]').toString("base64url") },
    ],
  ])("refuses %s", (_, headers) => {
    expect(caller().isMailCallerAllowed({ headers })).toBe(false)
  })

  it("refuses everybody while nobody is signed in, or before the capability is known", () => {
    // With nobody signed in the owner's key is empty, and this header would equal it; only the
    // separate test for a null owner refuses the call.
    const nobody = Buffer.from("").toString("base64url")
    expect(
      caller({ owner: null }).isMailCallerAllowed({ headers: { ...right, "x-orvel-mail-owner": nobody } }),
    ).toBe(false)
    const headers = { ...right, "x-orvel-mail-capability": "" }
    expect(caller({ capability: "" }).isMailCallerAllowed({ headers })).toBe(false)
  })

  it("keeps its capability when offered a short one", () => {
    const mailCaller = caller()
    // One character under the minimum of 32. The error comes before the assignment, so the earlier
    // capability still works.
    expect(() => mailCaller.configureMailCapability("c".repeat(31))).toThrow(
      "Mail bridge capability missing or too short.",
    )
    expect(mailCaller.isMailCallerAllowed({ headers: right })).toBe(true)
  })
})

it("tells of a change of owner, and not of a newly confirmed address", () => {
  const mailCaller = caller({ owner: null })
  const heard: string[] = []
  mailCaller.onMailOwnerChange(() => heard.push(mailCaller.currentMailOwner()))

  // Null to null leaves the key unchanged, so the listener hears nothing.
  mailCaller.setMailOwner(null)
  mailCaller.setMailOwner(OWNER)
  // The key is made of the two ids alone, so a new address is stored without an announcement.
  mailCaller.setMailOwner({ ...OWNER, verifiedEmail: "Chef@Chantier.fr" })
  expect(mailCaller.currentMailOwnerEmail()).toBe("chef@chantier.fr")
  mailCaller.setMailOwner(null)

  expect(heard).toEqual(['["cabinet","u-é?>"]', ""])
})
