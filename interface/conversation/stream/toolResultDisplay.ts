import type { ToolItem } from "./toolItems.ts"

const STEP_FAILED_TEXT = "Cette étape n'a pas abouti. Orvel poursuit avec ce qu'il a."

const TECHNICAL_TOOL_NAMES = [
  "execute_code",
  "read_files_batch",
  "search_local_files",
  "list_local_recursive",
  "browse_local_files",
  "scan_dce",
  "manage_tasks",
  "read_project_docs",
  "create_deliverable",
  "compute_metre",
  "read_crs",
  "search_norms",
  "run_parallel_agents",
  "run_skill_pipeline",
  "recall_project_memory",
  "web_search",
  "analyze_plan",
  "search_emails",
]

const TECHNICAL_PATTERNS = [
  /Traceback \(most recent call last\)/,
  // Lines of a call stack, as two kinds of programs write them.
  /^[ \t]*File "[^"\n]*", line \d+/m,
  /^[ \t]*at [^\n(]+\([^\n]*:\d+:\d+\)/m,
  /\b(?=[A-Z])\w*(?:Error|Exception|Warning)\s*:/,
  /(?:^|[\s(])\/tmp\//,
  /[A-Za-z]:\\(?:Users|Windows|Temp)\\/,
  /\b(?:ECONNREFUSED|ECONNRESET|ENOENT|EACCES|ETIMEDOUT|EPIPE|EMFILE)\b/,
  /\bHTTP_ERROR\b/,
  /\b(?:MemoryError|SIGKILL|OOMKilled|exit code \d+)\b/,
  new RegExp(`\\b(?:${TECHNICAL_TOOL_NAMES.join("|")})\\b`),
]

/** Whether a text speaks to developers: a stack of calls, a path of the machine, a tool's inner name. */
export function looksTechnical(value: unknown): boolean {
  const text = typeof value === "string" ? value.trim() : ""
  return /^(?:\{.*\}|\[.*\])$/s.test(text) || TECHNICAL_PATTERNS.some((pattern) => pattern.test(text))
}

/** A failed call answers a record with an `error`; a long one may come cut. */
export function isErrorPayload(value: unknown): boolean {
  const text = typeof value === "string" ? value.trim() : ""
  if (!/^[{[]/.test(text)) return false
  try {
    const { error } = JSON.parse(text) as { error?: unknown }
    return typeof error === "string" && error.trim() !== ""
  } catch {
    return /^\{\s*"error"\s*:\s*"/.test(text)
  }
}

/** What a finished call shows: never a technical text as the outcome of a step that failed. */
export function toolResultDisplay(
  result: string | undefined,
  detail: string | undefined,
): Pick<ToolItem, "status" | "detailTechnique"> & { resultDisplay?: string } {
  const failed = isErrorPayload(result)
  const status = failed ? "Error" : "Success"
  if (failed && looksTechnical(detail))
    return {
      status,
      resultDisplay: STEP_FAILED_TEXT,
      detailTechnique: [detail, result].filter(Boolean).join("\n\n"),
    }
  return { status, resultDisplay: detail || undefined, detailTechnique: result }
}
