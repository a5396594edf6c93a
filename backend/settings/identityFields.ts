import { z } from "zod"

/** A page sends `null` for a field that it never had. */
const text = z
  .string()
  .trim()
  .max(2_000)
  .nullable()
  .transform((value) => value ?? "")

export const textField = text.optional()
export const emailField = text.pipe(z.email().or(z.literal(""))).optional()
/** Fourteen digits, often written in groups. */
export const siretField = text.pipe(z.string().regex(/^(\d{14})?$|^\d{3} \d{3} \d{3} \d{5}$/)).optional()
