import { ReadableStream } from "node:stream/web"
import { type Clock, type MailboxAccess, type MailEnvironment, ProviderError } from "../provider.ts"

/** One provider's HTTP interface, as the owner of one mailbox. */
export interface ProviderApi {
  readonly environment: MailEnvironment
  /** One request, under its own time limit. */
  ask<Answer>(label: string, request: ProviderRequest): Promise<Answer>
  /** Several requests under one time limit. */
  within<Result>(label: string, work: (ask: Ask) => Promise<Result>, limit?: number): Promise<Result>
}

export type Ask = <Answer>(request: ProviderRequest) => Promise<Answer>

export interface ProviderRequest {
  readonly method?: "POST" | "PATCH"
  /** Under the provider's root address, or a whole address that the provider gave under it. */
  readonly path: string
  readonly query?: Readonly<Record<string, string | number | boolean | readonly string[] | undefined>>
  readonly headers?: Readonly<Record<string, string>>
  /** An object is sent as JSON. */
  readonly body?: object | StreamedBody
}

export interface ProviderDescription {
  /** As the texts name it. */
  readonly name: "Gmail" | "Outlook"
  readonly root: string
  /** Status that a refusal stands for, where the provider's own says something else. */
  readonly refusalStatus?: (status: number, answer: unknown) => number
}

const PROVIDER_LIMIT = 15_000
const SLICE = 64 * 1024

export function providerApi(
  environment: MailEnvironment,
  access: MailboxAccess,
  provider: ProviderDescription,
): ProviderApi {
  async function ask<Answer>(request: ProviderRequest, expiry: AbortSignal): Promise<Answer> {
    const address = requestAddress(provider.root, request)
    const token = await access.accessToken()
    expiry.throwIfAborted()
    const { method = "GET", headers, body } = request
    const content = body instanceof StreamedBody ? body.request() : jsonRequest(body)
    const answer = await fetchWhole(environment, address, {
      method,
      ...content,
      headers: { Authorization: `Bearer ${token}`, ...content.headers, ...headers },
      // A change that has left is let through: cutting it would not undo it.
      ...(method === "GET" && { signal: expiry }),
    })
    if (!answer.ok) throw refusal(provider, answer)
    return parseAnswer(provider, answer.text) as Answer
  }

  function within<Result>(
    label: string,
    work: (ask: Ask) => Promise<Result>,
    limit = PROVIDER_LIMIT,
  ): Promise<Result> {
    const late = () => new AnswerLost(`${provider.name} API timeout (${limit / 1000}s) — ${label}`)
    return withinLimit(environment.clock, limit, late, (expiry) => work((request) => ask(request, expiry)))
  }

  return { environment, within, ask: (label, request) => within(label, (askOnce) => askOnce(request)) }
}

/** No answer came, or not the whole of it: the provider may have acted or not. */
class AnswerLost extends Error {
  override readonly name = "AnswerLost"
}

/** Whether the provider may have acted all the same. Its own breakdowns tell no more than a lost answer. */
export function isOutcomeUnknown(error: unknown): boolean {
  return (
    error instanceof AnswerLost ||
    (error instanceof ProviderError && (error.status >= 500 || error.status === 408))
  )
}

/** Stops waiting for the work past the limit, and tells it so. */
export async function withinLimit<Result>(
  clock: Clock,
  limit: number,
  late: () => Error,
  work: (expiry: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const expiry = new AbortController()
  let stopWaiting = () => {}
  const expired = new Promise<never>((_, reject) => {
    stopWaiting = clock.after(limit, () => {
      const error = late()
      reject(error)
      expiry.abort(error)
    })
  })
  try {
    return await Promise.race([work(expiry.signal), expired])
  } finally {
    stopWaiting()
  }
}

/** Whether the address is the provider's: the mailbox's token may travel nowhere else. */
export function isUnder(root: string, address: string): boolean {
  return address.startsWith(`${new URL(root).origin}/`)
}

export function hasStatus(error: unknown, ...statuses: number[]): boolean {
  return error instanceof ProviderError && statuses.includes(error.status)
}

function requestAddress(root: string, { path, query = {} }: ProviderRequest): string {
  const parameters = Object.entries(query).flatMap(([name, value]) =>
    [value ?? []].flat().map((one) => `${name}=${encodeURIComponent(one)}`),
  )
  const address = path.startsWith("/") ? root + path : path
  if (!isUnder(root, address)) throw new Error(`Adresse étrangère au fournisseur : ${address}`)
  return parameters.length > 0 ? `${address}?${parameters.join("&")}` : address
}

/** A large content, sent from where it stands: `fetch` copies any other, and keeps a copy in case of a redirection. */
export class StreamedBody {
  private readonly type: string
  private readonly content: readonly Buffer[]

  constructor(type: string, content: readonly Buffer[]) {
    this.type = type
    this.content = content
  }

  request() {
    return {
      headers: { "Content-Type": this.type, "Content-Length": String(byteLength(this.content)) },
      body: ReadableStream.from(slices(this.content)) as unknown as BodyInit,
      duplex: "half",
      redirect: "error",
      window: null,
    } as const
  }
}

export function byteLength(content: readonly Buffer[]): number {
  return content.reduce((total, { length }) => total + length, 0)
}

function* slices(content: readonly Buffer[]): Generator<Uint8Array> {
  for (const part of content) {
    for (let start = 0; start < part.length; start += SLICE) yield part.subarray(start, start + SLICE)
  }
}

function jsonRequest(body: object | undefined) {
  return body ? { headers: { "Content-Type": "application/json" }, body: JSON.stringify(body) } : {}
}

interface WholeAnswer {
  readonly ok: boolean
  readonly status: number
  readonly text: string
}

async function fetchWhole(
  { fetch }: MailEnvironment,
  address: string,
  request: RequestInit,
): Promise<WholeAnswer> {
  try {
    const answer = await fetch(address, request)
    return { ok: answer.ok, status: answer.status, text: await answer.text() }
  } catch (error) {
    throw new AnswerLost(error instanceof Error ? error.message : String(error), { cause: error })
  }
}

function parseAnswer(provider: ProviderDescription, text: string): unknown {
  try {
    return text ? JSON.parse(text) : {}
  } catch (cause) {
    throw new AnswerLost(`${provider.name} : réponse illisible`, { cause })
  }
}

function refusal(provider: ProviderDescription, { status, text }: WholeAnswer): ProviderError {
  let answer: { error?: { message?: unknown } } | null = null
  try {
    answer = JSON.parse(text)
  } catch {
    // A page from a server in between: its status says all there is to know.
  }
  const message = answer?.error?.message
  return new ProviderError(
    provider.refusalStatus?.(status, answer) ?? status,
    typeof message === "string" && message ? message : `${provider.name} : HTTP ${status}`,
  )
}
