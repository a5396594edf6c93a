import {
  callbackName,
  emitOnBridge,
  onBridge,
  requestName,
  requestOnBridge,
  type BridgeRequest,
} from "./bridge.ts"

export const PROVIDER_WAIT_MS = 1_500
export const BRIDGE_CALL_TIMEOUT_MS = 30_000

/** Calls that last as long as the agent, a copy or the user takes. */
export const LONG_BRIDGE_CALLS: ReadonlySet<string> = new Set([
  "chat.send.message",
  "create-zip-file",
  "copy-files-to-workspace",
  "email.connect-account",
  "ppt-preview.start",
  "word-preview.start",
  "excel-preview.start",
  "update.download",
  "auto-update.download",
  "show-open",
])

/** How the failure of a provider travels; any other answer is the value itself. */
export const BRIDGE_ERROR_MARKER = "__orvel_bridge_error__"
type BridgeFailure = { [BRIDGE_ERROR_MARKER]: string }

const providedChannels = new Set<string>()
const unavailableWarned = new Set<string>()

/** A channel that is called and answered by one provider. */
export interface RequestChannel<Request = unknown, Answer = unknown> {
  /** The last provider given answers. */
  provider(handler: (request: Request) => Answer | Promise<Answer>): void
  invoke(...request: undefined extends Request ? [request?: Request] : [request: Request]): Promise<Answer>
}

/** A channel heard by every subscriber. */
export interface EventChannel<Data = unknown> {
  emit(data: Data): void
  on(listener: (data: Data) => void): () => void
}

export function wrapBridgeProvider<Request = unknown, Answer = unknown>(
  channel: string,
): RequestChannel<Request, Answer> {
  let stopAnswering = () => {}
  return {
    provider(handler) {
      stopAnswering()
      stopAnswering = onBridge<BridgeRequest>(requestName(channel), async ({ id, data }) => {
        emitOnBridge(callbackName(channel, id), await answerOf(channel, () => handler(data as Request)))
      })
      providedChannels.add(channel)
    },
    async invoke(...[request]) {
      await providerOf(channel)
      const answer = await answerWithin(
        LONG_BRIDGE_CALLS.has(channel) ? Infinity : BRIDGE_CALL_TIMEOUT_MS,
        channel,
        request,
      )
      if (isBridgeFailure(answer)) throw new Error(answer[BRIDGE_ERROR_MARKER])
      return answer as Answer
    },
  }
}

export function eventChannel<Data = unknown>(channel: string): EventChannel<Data> {
  return { emit: (data) => emitOnBridge(channel, data), on: (listener) => onBridge(channel, listener) }
}

/** Counts the channel as provided by something that answers the bridge's messages itself, until told otherwise. */
export function announceProvider(channel: string): () => void {
  providedChannels.add(channel)
  return () => void providedChannels.delete(channel)
}

async function answerOf(channel: string, handle: () => unknown): Promise<unknown> {
  try {
    return await handle()
  } catch (error) {
    console.error(`[ipcBridge] provider '${channel}' rejected:`, error)
    const message = error instanceof Error ? error.message : String(error)
    return { [BRIDGE_ERROR_MARKER]: message } satisfies BridgeFailure
  }
}

function isBridgeFailure(answer: unknown): answer is BridgeFailure {
  return typeof answer === "object" && answer !== null && BRIDGE_ERROR_MARKER in answer
}

/** Screens call while others are still loading: a provider may come a moment after the call. */
async function providerOf(channel: string): Promise<void> {
  for (let waited = 0; !providedChannels.has(channel);) {
    if (waited >= PROVIDER_WAIT_MS) throw unavailable(channel)
    const pause = waited === 0 ? 50 : Math.min(100, PROVIDER_WAIT_MS - waited)
    await new Promise((resolve) => setTimeout(resolve, pause))
    waited += pause
  }
}

function unavailable(channel: string): Error {
  if (!unavailableWarned.has(channel)) {
    unavailableWarned.add(channel)
    console.warn(`[ipcBridge] CANAL NON POURVU : « ${channel} » — fonction indisponible dans ce build.`)
  }
  return new Error(`Fonction indisponible dans cette version (« ${channel} »).`)
}

function answerWithin(timeoutMs: number, channel: string, request: unknown): Promise<unknown> {
  const { promise, resolve, reject } = Promise.withResolvers<unknown>()
  const forget = requestOnBridge(channel, request, resolve)
  if (timeoutMs === Infinity) return promise
  const timer = setTimeout(() => {
    forget()
    reject(new Error(`L’application n’a pas répondu à temps (« ${channel} »). Réessayez.`))
  }, timeoutMs)
  return promise.finally(() => clearTimeout(timer))
}
