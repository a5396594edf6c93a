// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest"
import { describeCertificate } from "./CertificateViewer.tsx"
import { fetchCertificatePdf, isValidatedCurrent } from "./fetchCertificatePdf.ts"

// Each test that fetches replaces `window.fetch`; the real one comes back before the next test.
afterEach(() => void vi.restoreAllMocks())

// The second case sends neither name, page count nor attachment, so the defaults show: «
// certificat.pdf », one page since `Number("")` is 0 and gives way to 1, and « absente ». The
// first has its name percent-encoded, « n%C2%B09 » being « n°9 ».
test.each([
  [
    {
      "x-orvel-fichier": "Certificat%20n%C2%B09.pdf",
      "x-orvel-pages": "2",
      "x-orvel-piece": "jointe",
      "x-orvel-signee": "1",
    },
    "Certificat n°9.pdf",
    "2 pages · certificat de paiement puis situation de l’entreprise · signé",
  ],
  [
    { "x-orvel-projet": "1" },
    "certificat.pdf",
    "1 page · certificat de paiement seul — la situation de l’entreprise n’a pas pu être jointe",
  ],
])("a certificate comes with what it holds: %j", async (headers, nom, description) => {
  const fetch = vi.spyOn(window, "fetch").mockResolvedValue(new Response("%PDF", { headers }))
  const certificate = await fetchCertificatePdf("s/9")
  // The slash of « s/9 » must arrive as %2F, or it would cut the identifier into two path
  // segments.
  expect(String(fetch.mock.calls[0]![0])).toMatch(/\/api\/situations\/s%2F9\/export$/)
  expect(certificate).toMatchObject({ nom, projet: "x-orvel-projet" in headers })
  expect(describeCertificate(certificate)).toBe(description)
})

test("a refusal is told by its status", async () => {
  vi.spyOn(window, "fetch").mockResolvedValue(new Response(null, { status: 404 }))
  await expect(fetchCertificatePdf("s")).rejects.toThrow(/^404$/)
})

test("an older version of a certified statement is no longer the certified one", () => {
  // Both conditions count: the second case fails for its version alone, the third for its status
  // alone.
  expect(isValidatedCurrent({ actuelle: true, statut: "PAYEE" })).toBe(true)
  expect(isValidatedCurrent({ actuelle: false, statut: "CERTIFIEE" })).toBe(false)
  expect(isValidatedCurrent({ actuelle: true, statut: "RECUE" })).toBe(false)
})
