/*
 * Converts a tool call in the ACP shape into the ToolStep that the work card lists. The update is
 * untyped data, so its values are checked before use, and fields of an unexpected type are mostly
 * dropped in favour of a fallback. The subject is looked up by kind of operation, then falls back
 * to the command, the kind and finally an empty text.
 */
import type { ForeignMessage } from "../messages/uiMessage.ts"
import { asPlainObject, plainObjectList, type PlainObject } from "../stream/plainRecords.ts"
import type { ToolStep } from "./toolStep.ts"

/** An operation of an agent of another family. */
export function toolStepOfAcpCall({ content }: ForeignMessage): ToolStep | undefined {
  const update = asPlainObject(content.update)
  if (!update) return undefined
  const { toolCallId, title, kind, status, rawInput } = update
  const input = asPlainObject(rawInput) ?? {}
  // A status other than completed or failed becomes "default", so these steps never count as
  // processing. An output without readable parts becomes undefined, not an empty text.
  return {
    key: String(toolCallId),
    name: text(title) ?? "",
    desc: acpToolSubject(kind, input) ?? text(input.command) ?? text(kind) ?? "",
    status: status === "completed" ? "success" : status === "failed" ? "error" : "default",
    input: text(rawInput) ?? (rawInput ? JSON.stringify(rawInput, null, 2) : undefined),
    output: plainObjectList(update.content).map(outputText).filter(Boolean).join("\n") || undefined,
    repetitions: 1,
  }
}

function acpToolSubject(kind: unknown, input: PlainObject): string | undefined {
  // Takes the first name, in the order given, that holds a non-empty string, so the order of the
  // arguments is a priority.
  const first = (...names: string[]) => names.map((name) => text(input[name])).find(Boolean)
  const place = first("path")
  const pattern = first("pattern")
  switch (kind) {
    case "read":
    case "edit":
      return first("file_path", "path", "fileName")
    case "write":
      return first("file_path", "path")
    case "execute":
      return first("command")
    case "search":
    case "grep":
      // With pattern "relevé" and path "lots" this gives "relevé" in quotes, followed by in lots.
      // Without a pattern there is no subject, even if a place is known.
      return pattern && [`"${pattern}"`, within(place ?? first("glob"))].filter(Boolean).join(" ")
    case "glob":
      return pattern && [pattern, within(place)].filter(Boolean).join(" ")
    default:
      return first("file_path", "command", "path", "pattern", "query", "url")
  }
}

function within(place: string | undefined): string | undefined {
  return place && `in ${place}`
}

function outputText({ type, content, path }: PlainObject): string | undefined {
  // A diff is only named by its path; its content is not shown.
  if (type === "diff") return text(path) && `[diff] ${String(path)}`
  return type === "content" ? text(asPlainObject(content)?.text)?.trim() : undefined
}

function text(value: unknown): string | undefined {
  return typeof value === "string" ? value : undefined
}
