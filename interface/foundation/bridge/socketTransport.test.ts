// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { createSocketTransport } from "./socketTransport.ts"

/**
 * A socket driven by hand: its methods change the state and dispatch the event at once, so a test
 * decides when the line opens, drops or speaks.
 */
class FakeSocket extends EventTarget {
  readyState: number = WebSocket.CONNECTING
  readonly sent: string[] = []
  send(text: string) {
    this.sent.push(text)
  }
  /**
   * 1006 is the code of an abnormal closure, which leads to a retry, unlike 1008.
   */
  close(code = 1006) {
    this.readyState = WebSocket.CLOSED
    this.dispatchEvent(Object.assign(new Event("close"), { code }))
  }
  open() {
    this.readyState = WebSocket.OPEN
    this.dispatchEvent(new Event("open"))
  }
  receive(message: unknown) {
    this.dispatchEvent(new MessageEvent("message", { data: JSON.stringify(message) }))
  }
}

let sockets: FakeSocket[]
const last = () => sockets.at(-1)!

/**
 * The address must have a host, or the transport opens nothing. Subscribing opens the first
 * socket, so `last()` is usable on return.
 */
function connect(address = "https://chantier.test/") {
  window.location.href = address
  const heard: unknown[] = []
  const transport = createSocketTransport(window, () => {
    const socket = new FakeSocket()
    sockets.push(socket)
    return socket as unknown as WebSocket
  })
  transport.on({ emit: (name, data) => heard.push([name, data]) })
  return { transport, heard }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, "warn").mockImplementation(() => {})
  sockets = []
})
afterEach(() => void vi.useRealTimers())

test("a lost line is tried again after longer and longer waits, which an opening resets", () => {
  connect()
  // One millisecond before each wait ends nothing may open. The waits double from 500 and stay at
  // 8,000.
  for (const wait of [500, 1_000, 2_000, 4_000, 8_000, 8_000]) {
    const before = sockets.length
    last().close()
    vi.advanceTimersByTime(wait - 1)
    expect(sockets).toHaveLength(before)
    vi.advanceTimersByTime(1)
    expect(sockets).toHaveLength(before + 1)
  }
  last().open()
  last().close()
  vi.advanceTimersByTime(500)
  // The first socket and six retries make seven; the eighth comes after only 500 ms because the
  // opening reset the wait.
  expect(sockets).toHaveLength(8)
})

test("what is emitted while the line is down leaves in order when it opens", () => {
  const { transport, heard } = connect()
  transport.emit("a", 1)
  transport.emit("b", 2)
  last().open()
  transport.emit("c", 3)
  expect(last().sent.map((text) => JSON.parse(text).name)).toEqual(["a", "b", "c"])

  // A ping is answered on the line itself and does not reach the subscriber, as `heard` shows
  // below.
  last().receive({ name: "ping" })
  expect(JSON.parse(last().sent.at(-1)!).name).toBe("pong")
  last().receive({ name: "app.log-stream", data: { tag: "t" } })
  expect(heard).toEqual([["app.log-stream", { tag: "t" }]])
})

// The two refusals differ in delay: 500 ms after a close with 1008, 1,000 ms after an
// `auth-expired` message.
test.each([
  { refusal: () => last().close(1008), wait: 500 },
  { refusal: () => last().receive({ name: "auth-expired" }), wait: 1_000 },
])("a refused session leads to the sign-in page, and the line waits for it", ({ refusal, wait }) => {
  connect()
  last().open()
  refusal()
  vi.advanceTimersByTime(wait)
  expect(window.location.hash).toBe("#/login")
  // A minute is well beyond the longest wait, so a retry still pending would have shown.
  vi.advanceTimersByTime(60_000)
  expect(sockets).toHaveLength(1)
  window.__websocketReconnect!()
  expect(sockets).toHaveLength(2)
})
