/*
 * Pins down what a send request must look like and what a failure is answered with. Refusals are
 * matched by their message, accepted requests by the cleaned fields that come out. The valid
 * `mail` and `reply` bodies serve as a base, and each case changes only what it is about.
 */
import { expect, it } from "vitest"
import { ProviderError } from "../provider.ts"
import { EnvoiRefuse, lireEnvoi, reponseErreurEnvoi } from "./sendRequest.ts"

const mail = { mode: "NOUVEAU", a: ["a@b.fr"], tentative: "tentative-1" }
const reply = { mode: "REPONSE", origine: "m", tentative: "tentative-1" }
const addresses = (count: number) => Array.from({ length: count }, (_, index) => `a${index}@b.fr`)
const piece = (fields: object) => ({ ...mail, pieces: [{ nom: "a.pdf", base64: "YQ==", ...fields }] })

it.each([
  ["mode d’envoi inconnu", { ...mail, mode: "SUPPRESSION" }],
  ["adresse de destinataire invalide", { ...mail, cc: ["sans arobase"] }],
  ["adresse de destinataire invalide", { ...mail, a: ["a@b.fr\r\nBcc: espion@ailleurs.fr"] }],
  ["adresse de destinataire invalide", { ...mail, a: [`${"a".repeat(316)}@b.fr`] }],
  ["trop de destinataires", { ...mail, a: addresses(60), cc: addresses(41) }],
  ["au moins un destinataire", { ...mail, a: ["  "] }],
  ["au moins un destinataire", { ...reply, mode: "TRANSFERT", origine: "" }],
  ["le message d’origine est requis", { ...reply, origine: 12 }],
  ["identifiant de tentative invalide", { ...mail, tentative: "a".repeat(7) }],
  ["identifiant de tentative invalide", { ...mail, tentative: "a".repeat(65) }],
  ["identifiant de tentative invalide", { ...mail, tentative: "-aaaaaaaa" }],
  ["identifiant de tentative invalide", { ...mail, tentative: "Tentative-1" }],
  ["pièce jointe mal formée", piece({ nom: '"\r\n' })],
  ["pièce jointe mal formée", piece({ base64: "YWJj\nYWJj" })],
  ["pièce jointe mal formée", piece({ base64: "YQ===" })],
  ["pièce jointe mal formée", piece({ base64: "YWJjY" })],
  ["pièce jointe mal formée", { ...mail, pieces: [null] }],
])("refuses a sending: %s", (reason, body) => {
  expect(() => lireEnvoi(body)).toThrow(new EnvoiRefuse(reason))
})

// Counterpart of the refusals: exactly 100 recipients, an attempt name of 8 characters, a reply
// without recipients and an empty file all pass.
it("accepts what stands at the limits", () => {
  expect(lireEnvoi({ ...mail, a: addresses(60), cc: addresses(40) }).cc).toHaveLength(40)
  expect(lireEnvoi({ ...reply, tentative: "a".repeat(8) }).a).toEqual([])
  expect(lireEnvoi(piece({ base64: "" })).pieces).toHaveLength(1)
})

it("cleans what goes into headers, and leaves the text alone", () => {
  const request = lireEnvoi({
    ...mail,
    a: [" a@b.fr ", ""],
    objet: ` Réserves\r\n\r\nBcc: x${"é".repeat(600)}`,
    corps: "Bonjour\r\n",
    pieces: [{ nom: 'Plan "sud"\n.pdf', mime: 'application/pdf;\r\n name="x"', base64: "YQ==" }],
  })
  // In the file name each quote or line break becomes one space, hence the double spaces; in the
  // type they are removed outright, along with the semicolon.
  expect(request).toMatchObject({
    a: ["a@b.fr"],
    corps: "Bonjour\r\n",
    pieces: [{ nom: "Plan  sud  .pdf", mime: "application/pdf name=x", base64: "YQ==" }],
  })
  expect(request.objet).toMatch(/^Réserves Bcc: x/)
  // Cleaned, the subject has 15 characters before its 600 accents, so the cut at 500 does take
  // effect.
  expect(request.objet).toHaveLength(500)
})

// Only a ProviderError adds the provider's status; a failure without a message gets the general
// wording.
it.each([
  [new EnvoiRefuse("brouillon requis"), 400, { error: "brouillon requis", code: "ENVOI_REFUSE" }],
  [
    new ProviderError(404, "Introuvable"),
    502,
    { error: "Introuvable", code: "FOURNISSEUR", statutFournisseur: 404 },
  ],
  [new Error("fetch failed"), 502, { error: "fetch failed", code: "FOURNISSEUR" }],
  [undefined, 502, { error: "Erreur du fournisseur", code: "FOURNISSEUR" }],
])("answers the failure %s", (failure, statut, corps) => {
  expect(reponseErreurEnvoi(failure)).toEqual({ statut, corps })
})
