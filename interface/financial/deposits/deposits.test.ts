// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest"
import { receiptSummaryText } from "./receiptSummary.ts"
import { syncFinancialDeposits } from "./syncFinancialDeposits.ts"
import { uploadFinancialPieces } from "./uploadFinancialPiece.ts"

/**
 * Records the calls in the order they are made, as method and path, and is emptied before each
 * test.
 */
const requests: string[] = []
let answers: Record<string, () => Response>

// Replaces fetch by a table looked up with "METHOD /path". The query string is not part of the
// key, and the address must be absolute for URL to parse it. A request without an entry gets a
// successful "%PDF" body, so file downloads and deletions need no entry of their own.
beforeEach(() => {
  requests.length = 0
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    const request = `${init?.method ?? "GET"} ${new URL(address).pathname}`
    requests.push(request)
    return answers[request]?.() ?? new Response("%PDF")
  })
})

// The refused deposit and the one whose file answers 500 must stay, so no DELETE may be sent for
// them. "deja" counts as taken, like a fresh reception. The slash in the operation id has to
// arrive encoded, as 7%2Fa.
test("only a deposit that the project took leaves the list", async () => {
  const deposit = (id: string, nature: string) => ({ id, nature, operationId: "7/a", nom: `${id}.pdf` })
  const received = (etat: string) => () => Response.json({ recues: [{ etat }] })
  answers = {
    "GET /api/financier/depots": () =>
      Response.json({
        depots: [
          deposit("caution", "CAUTION"),
          deposit("prorata", "PRORATA"),
          deposit("facture", "FACTURE"),
          deposit("illisible", "DGD"),
        ],
      }),
    "GET /api/financier/depots/illisible": () => new Response(null, { status: 500 }),
    "POST /api/operation/7%2Fa/financier/pieces-prorata": received("refusee"),
    "POST /api/operation/7%2Fa/financier/pieces": received("deja"),
  }
  // Two calls at the same time must not hand the deposits over twice: the second reports 0, and
  // each DELETE appears once.
  const [handedOver, second] = await Promise.all([syncFinancialDeposits(), syncFinancialDeposits()])
  expect([handedOver, second]).toEqual([2, 0])
  expect(requests.filter((request) => request.startsWith("DELETE"))).toEqual([
    "DELETE /api/financier/depots/caution",
    "DELETE /api/financier/depots/facture",
  ])
})

// The second upload answers 401. The count stops at 2, yet the receipts still cover the four files
// in their order, with the unsent ones marked as failed.
test("nothing more is sent once the session has expired", async () => {
  let sent = 0
  answers = {
    "POST /api/operation/7/financier/pieces": () =>
      ++sent === 1 ? Response.json({ recues: [{ etat: "recue" }] }) : new Response(null, { status: 401 }),
  }
  const files = ["a", "b", "c", "d"].map((name) => new File(["x"], name))
  const receipts = await uploadFinancialPieces("7", files)
  expect(sent).toBe(2)
  expect(receipts.map(({ nom, etat }) => `${nom} ${etat}`)).toEqual([
    "a recue",
    "b echec",
    "c echec",
    "d echec",
  ])
})

// The first case has one receipt of each kind and expects singular forms; the size 16.24 is shown
// as "16,2" with a French comma. The second has two refusals without a message and expects the
// plural.
test("the summary agrees in number, part by part", () => {
  const receipt = (nom: string, etat: "recue" | "refusee", message?: string) => ({ nom, etat, message })
  const heavy = [{ name: "plan.pdf", size: 16.24 * 1024 * 1024 }]
  expect(
    receiptSummaryText([receipt("a.pdf", "recue"), receipt("b.pdf", "refusee", "illisible")], heavy),
  ).toBe(
    "1 PDF reçu : Orvel le reconnaît et le lit. Non reçu : « b.pdf » (illisible). Redéposez-le : ce qui est déjà reçu ne le sera pas deux fois. Laissé de côté, plus de 15 Mo : « plan.pdf » (16,2 Mo).",
  )
  expect(receiptSummaryText([receipt("a.pdf", "refusee"), receipt("b.pdf", "refusee")], [])).toMatch(
    /^Aucun PDF reçu\. Non reçus : .* Redéposez-les/,
  )
})
