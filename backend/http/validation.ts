import { config, type ZodType } from "zod"
import { Refusal } from "./refusal.ts"

/** Said of a field by a schema that has no sentence of its own for it. */
const UNEXPLAINED = "Cette valeur n’est pas admise."

config({ localeError: () => UNEXPLAINED })

/** The value as the schema gives it. Otherwise 422, with the schema's own sentence when it has one. */
export function validate<Value>(schema: ZodType<Value>, value: unknown): Value {
  const result = schema.safeParse(value)
  if (result.success) return result.data
  const details = result.error.issues.map(({ path, message }) => ({ path, message }))
  throw new Refusal(422, details.find(({ message }) => message !== UNEXPLAINED)?.message, undefined, details)
}
