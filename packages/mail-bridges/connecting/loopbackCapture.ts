import { createServer } from "node:http"
import type { Clock } from "../provider.ts"

/** What the provider's redirect brought back, or why none came. */
export type CaptureResult = { code: string; state: string } | { error: string }

export interface CaptureOptions {
  readonly port: number
  readonly path: string
  /** The one state that the redirect may carry: any other request on this port is somebody else's. */
  readonly state: string
  readonly clock: Clock
  /** Runs once the port listens. */
  readonly onListening: () => void
}

const DELAI_MS = 300_000

const CLOSING_PAGE = `<!doctype html>
<html lang="fr">
<meta charset="utf-8">
<title>Orvel</title>
<body style="font-family: system-ui, sans-serif; display: grid; place-items: center; min-height: 90vh">
<h1 style="font-size: 1.25rem; font-weight: 500">C’est bon — vous pouvez fermer cet onglet et revenir à Orvel.</h1>
</body>
</html>
`

/** Waits on the loopback interface for the redirect that ends a consent in the browser. Never fails. */
export function captureRedirect(options: CaptureOptions): Promise<CaptureResult> {
  const { port, path, state, clock } = options
  return new Promise((resolve) => {
    const server = createServer((request, response) => {
      // Any page may ask anything here: an address that is none must not throw.
      const asked = URL.parse(request.url ?? "/", "http://127.0.0.1")
      if (asked?.pathname !== path || asked.searchParams.get("state") !== state) {
        response.writeHead(404).end()
        return
      }
      // The browser keeps its connections open: they are cut once the page has left.
      response.on("close", () => server.closeAllConnections())
      response
        .writeHead(200, { "content-type": "text/html; charset=utf-8", connection: "close" })
        .end(CLOSING_PAGE)
      const code = asked.searchParams.get("code")
      const refusal = asked.searchParams.get("error_description") || asked.searchParams.get("error")
      finish(code ? { code, state } : { error: refusal || "Aucun code reçu" })
    })

    const stopWaiting = clock.after(DELAI_MS, () => {
      finish({ error: "Délai dépassé — connexion abandonnée." })
      server.closeAllConnections()
    })

    function finish(result: CaptureResult): void {
      stopWaiting()
      server.close()
      resolve(result)
    }

    server.on("error", (error: NodeJS.ErrnoException) =>
      finish({
        error:
          error.code === "EADDRINUSE"
            ? `Une connexion est déjà en cours sur le port ${port}. Terminez-la ou relancez Orvel.`
            : `Retour OAuth impossible : ${error.message}`,
      }),
    )
    server.listen(port, "127.0.0.1", options.onListening)
  })
}
