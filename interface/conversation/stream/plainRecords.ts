export type PlainObject = Record<string, unknown>

/** The value when it is an object with fields: neither null nor a list. */
export function asPlainObject(value: unknown): PlainObject | undefined {
  return typeof value === "object" && value !== null && !Array.isArray(value)
    ? (value as PlainObject)
    : undefined
}

export function plainObjectList(value: unknown): PlainObject[] {
  return Array.isArray(value) ? value.filter((item) => asPlainObject(item) !== undefined) : []
}

/** An object, or the text of one. */
export function parseJsonObject(value: unknown): PlainObject | undefined {
  if (typeof value !== "string") return asPlainObject(value)
  try {
    return asPlainObject(JSON.parse(value))
  } catch {
    return undefined
  }
}

export function valueAsText(value: unknown): string {
  if (typeof value === "string") return value
  try {
    return JSON.stringify(value) ?? ""
  } catch {
    return ""
  }
}
