/*
 * Runs the exchange with the language model: it sends the history and the message, streams the
 * reply through tell, runs the tools that the model calls and sends their results back, until the
 * model calls none, a tool ends the turn or the rounds run out. The client and the outside tools
 * are made once and serve every turn, while toolsFor makes the others anew for each. The list of
 * messages grows with each round and carries the whole exchange. Errors pass through explain,
 * which turns those it knows into an AgentFailure whose sentence the user can read.
 */
import Anthropic, {
  APIConnectionError,
  APIError,
  AuthenticationError,
  BadRequestError,
  PermissionDeniedError,
  RateLimitError,
} from "@anthropic-ai/sdk"
import type { MessageParam, ToolResultBlockParam, ToolUseBlock } from "@anthropic-ai/sdk/resources/messages"
import { z } from "zod"
import type { ExecutionMode } from "#common/conversation/executionModes.ts"
import { AgentFailure, type Engine, type Tell, type Turn } from "../engine.ts"
import { describeProject, INSTRUCTIONS } from "./instructions.ts"
import { referenceTools } from "./referenceTool.ts"
import { type Tool, toolsFor } from "./tools.ts"

const DEFAULT_MODEL = "claude-sonnet-5"
const MAX_TOKENS = 32_000
/**
 * One round is one request to the model together with the tools it calls.
 */
const MAX_ROUNDS = 40
const EFFORTS = { rapide: "low", equilibre: "medium", approfondi: "high" } as const satisfies Record<
  ExecutionMode,
  string
>

/** Answers with the language model whose key the environment holds. */
export function createModelEngine(environment: NodeJS.ProcessEnv, fetch: typeof globalThis.fetch): Engine {
  const apiKey = environment.ANTHROPIC_API_KEY!.trim()
  // No header takes such a key, and the error would quote it in the journal.
  if (!/^[!-~]+$/.test(apiKey)) throw new AgentFailure(REFUSED_KEY, { isRetryable: false })
  // The null token keeps the client from picking one up from the process environment, so the key
  // alone identifies the service.
  const client = new Anthropic({
    apiKey,
    authToken: null,
    baseURL: baseAddress(environment.ANTHROPIC_BASE_URL),
    fetch,
  })
  const model = environment.ANTHROPIC_MODEL || DEFAULT_MODEL
  const outside = referenceTools(environment, fetch)
  return (turn, tell) => answer(client, model, [...toolsFor(turn), ...outside], turn, tell).catch(explain)
}

/** The client adds the version itself; without an address, it calls the provider's own. */
function baseAddress(address: string | undefined): string | null {
  // An address that ends in « /v1 » or « /v1/ » loses that ending, or the path would hold it
  // twice. An empty one becomes null.
  return address?.replace(/\/v1\/?$/, "") || null
}

async function answer(
  client: Anthropic,
  model: string,
  tools: Tool[],
  turn: Turn,
  tell: Tell,
): Promise<void> {
  const messages = await conversationOf(turn)
  // Set once a round has produced text: the first text of a later round is then preceded by a
  // blank line, or the two would run together on the page.
  let hasSpoken = false
  for (let round = 0; round < MAX_ROUNDS; round++) {
    const stream = client.messages.stream(
      {
        model,
        max_tokens: MAX_TOKENS,
        system: [
          { type: "text", text: INSTRUCTIONS },
          { type: "text", text: describeProject(turn) },
        ],
        tools: tools.map(({ name, description, input }) => ({
          name,
          description,
          input_schema: z.toJSONSchema(input, { io: "input" }) as Anthropic.Tool.InputSchema,
        })),
        messages,
        output_config: { effort: EFFORTS[turn.mode] },
        cache_control: { type: "ephemeral" },
      },
      { signal: turn.signal },
    )
    let said = ""
    stream.on("text", (text) => {
      if (said === "" && hasSpoken) tell({ type: "token", text: "\n\n" })
      said += text
      tell({ type: "token", text })
    })
    const { content, stop_reason, usage } = await stream.finalMessage()
    hasSpoken ||= said !== ""
    // The three input counts do not overlap, so their sum is the whole prompt: 200 new tokens,
    // 9,000 read from the cache and 800 written to it make 10,000. Each round tells its own
    // counts, not a running total.
    tell({
      type: "cost_estimate",
      inputTokens:
        usage.input_tokens + (usage.cache_read_input_tokens ?? 0) + (usage.cache_creation_input_tokens ?? 0),
      outputTokens: usage.output_tokens,
    })
    if (stop_reason !== "tool_use") {
      // A reason without an entry, such as an ordinary end of turn, finishes without a notice.
      const notice = NOTICES[stop_reason ?? ""]
      if (notice) tell({ type: "notice", message: notice })
      return
    }
    if (said) tell({ type: "narration", text: said })
    const results = await runTools(
      content.filter((block) => block.type === "tool_use"),
      tools,
      turn,
      tell,
    )
    if (!results) return
    // The provider wants every tool call answered in the very next user message, so the reply goes
    // back whole, calls included, just before its results.
    messages.push({ role: "assistant", content }, { role: "user", content: results })
  }
  tell({
    type: "notice",
    message: "Le travail a atteint sa longueur maximale. Écrivez « continue » pour la suite.",
  })
}

const REFUSED_KEY = "La clé du modèle de langage est refusée : vérifiez-la avant de réessayer."
const TOO_LONG = "La discussion est devenue trop longue pour le modèle. Ouvrez-en une nouvelle pour la suite."

const NOTICES: Record<string, string> = {
  max_tokens: "La réponse a atteint sa longueur maximale. Écrivez « continue » pour la suite.",
  model_context_window_exceeded: TOO_LONG,
  refusal: "Le modèle n’a pas voulu répondre à cette demande.",
}

async function conversationOf({ history, message, documents }: Turn): Promise<MessageParam[]> {
  const attached = await documents.attached()
  const files = attached.length > 0 ? `\n\nDocuments joints : ${attached.join(", ")}` : ""
  const before = history.map(({ role, text }) => ({ role, content: text }))
  // What is remembered may begin in the middle of an exchange.
  const start = before.findIndex(({ role }) => role === "user")
  // The exchange must open with the user: from assistant, user, assistant the last two are kept,
  // and a history without any user entry is dropped whole.
  return [...(start < 0 ? [] : before.slice(start)), { role: "user", content: message + files }]
}

/** Nothing when a tool ended the turn. */
async function runTools(
  calls: ToolUseBlock[],
  tools: Tool[],
  turn: Turn,
  tell: Tell,
): Promise<ToolResultBlockParam[] | undefined> {
  const results: ToolResultBlockParam[] = []
  for (const { id, name, input } of calls) {
    // The id ties the result to its call, whether the call succeeds or fails.
    const result = { type: "tool_result", tool_use_id: id } as const
    try {
      const tool = tools.find((candidate) => candidate.name === name)
      const content = tool ? await tool.run(input, turn, tell, id) : "Cet outil n’existe pas."
      // Undefined, unlike an empty text, ends the turn: the results gathered so far are dropped
      // and the calls that follow do not run.
      if (content === undefined) return undefined
      results.push({ ...result, content })
    } catch (error) {
      // After a stop, the failure is not passed to the model as a tool error: the signal's reason
      // is thrown and ends the turn.
      turn.signal.throwIfAborted()
      // The model sees what it got wrong, and tries another way.
      const reason = error instanceof Error ? error.message : String(error)
      tell({ type: "tool_result", callId: id, name, summary: JSON.stringify({ error: reason }) })
      results.push({ ...result, content: reason, is_error: true })
    }
  }
  return results
}

function explain(error: unknown): never {
  if (error instanceof AuthenticationError || error instanceof PermissionDeniedError)
    throw new AgentFailure(REFUSED_KEY, { isRetryable: false })
  if (error instanceof BadRequestError && /too long/i.test(error.message))
    throw new AgentFailure(TOO_LONG, { isRetryable: false })
  if (error instanceof RateLimitError)
    throw new AgentFailure("Le modèle de langage est très demandé. Réessayez dans un instant.")
  // An error without a status counts as 500: a 503 gets this sentence too, while a 404 is thrown
  // on unchanged.
  if (error instanceof APIConnectionError || (error instanceof APIError && (error.status ?? 500) >= 500))
    throw new AgentFailure("Le modèle de langage ne répond pas. Réessayez dans un instant.")
  throw error
}
