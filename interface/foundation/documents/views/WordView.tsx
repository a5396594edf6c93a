import paper from "./wordPaper.css?raw"

/** In a frame that may do nothing: neither run a script, nor send, nor go anywhere. */
export function WordView({ html, fileName }: { html: string; fileName: string }) {
  const page = `<!doctype html><html lang="fr"><meta charset="utf-8"><style>${paper}</style><body>${html}</body></html>`
  return <iframe className="bfp-frame" sandbox="" title={`Aperçu ${fileName}`} srcDoc={page} />
}
