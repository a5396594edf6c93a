/**
 * Guesses what a model can do from its name alone, by one pattern that grants each capability and
 * sometimes one that denies it. Patterns are written in lower case with hyphens, as names are
 * brought to that form first.
 */
const CAPABILITIES = {
  text: { granted: /gpt|claude|gemini|qwen|llama|mistral|deepseek/ },
  vision: {
    granted: /4o|claude-3|gemini-.*-pro|gemini-.*-flash|gemini-2\.0|qwen-vl|llava|vision/,
    denied: /embed|rerank|dall-e|flux|stable-diffusion/,
  },
  function_calling: {
    granted: /gpt-4|claude-3|gemini|qwen|deepseek/,
    denied: /aqa|imagen|o1-mini|o1-preview|gemini-1|dall-e|embed|rerank/,
  },
  image_generation: {
    granted: /flux|diffusion|stabilityai|sd-|dall|cogview|janus|midjourney|mj-|imagen/,
  },
  web_search: { granted: /search|perplexity/ },
  reasoning: { granted: /o1-|reasoning|think/ },
  embedding: {
    granted: /^text-|embed|bge-|e5-|llm2vec|retrieval|uae-|gte-|jina-clip|jina-embeddings|voyage-/,
  },
  rerank: { granted: /rerank|re-rank|re-ranker|re-ranking|retrieval|retriever/ },
  excludeFromPrimary: {
    granted: /dall-e|flux|stable-diffusion|midjourney|flash-image|image|embed|rerank/,
  },
} satisfies Record<string, { granted: RegExp; denied?: RegExp }>

export type ModelCapability = keyof typeof CAPABILITIES

/** What the name of a model tells of what it can do; nothing when it tells nothing. */
export function hasModelCapability(model: string, capability: ModelCapability): boolean | undefined {
  // "GPT 4o (Preview)" becomes "gpt-4o-preview"; dots and slashes stay.
  const name = model
    .toLowerCase()
    .replace(/[^a-z0-9./-]+/g, "-")
    .replace(/-+/g, "-")
    .replace(/^-|-$/g, "")
  const { granted, denied }: { granted: RegExp; denied?: RegExp } = CAPABILITIES[capability]
  // Denial goes first: "gemini-1.5-pro" matches the granted "gemini" of function_calling, yet
  // gives false.
  if (denied?.test(name)) return false
  // No match gives undefined, not false: the name just doesn't tell.
  return granted.test(name) || undefined
}
