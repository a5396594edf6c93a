export interface EventStream {
  response: Response
  /** One event of the stream; a named one has its own meaning for the page. */
  send(data: object, name?: string): void
  close(): void
  /** Aborted when the page leaves before the end. */
  signal: AbortSignal
}

/** The page takes two minutes of silence for a broken connection. */
const BREATH_MS = 15_000

/** An answer in the form of server-sent events. */
export function openEventStream(): EventStream {
  const left = new AbortController()
  const encoder = new TextEncoder()
  let controller: ReadableStreamDefaultController<Uint8Array> | undefined
  const breath = setInterval(() => write(":\n\n"), BREATH_MS)
  const end = () => {
    clearInterval(breath)
    controller = undefined
  }
  const write = (text: string) => controller?.enqueue(encoder.encode(text))
  const body = new ReadableStream<Uint8Array>({
    start(given) {
      controller = given
    },
    cancel() {
      end()
      left.abort()
    },
  })
  return {
    response: new Response(body, {
      headers: { "content-type": "text/event-stream", "cache-control": "no-store" },
    }),
    send: (data, name) => write(`${name ? `event: ${name}\n` : ""}data: ${JSON.stringify(data)}\n\n`),
    close() {
      controller?.close()
      end()
    },
    signal: left.signal,
  }
}
