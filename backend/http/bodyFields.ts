import { z } from "zod"
import type { StoredFile } from "#backend/storage/fileStore.ts"

/** A file sent as a field of a form: saved already, it lasts once a record names it. */
export const formFile = z.custom<StoredFile>(
  (value) => value instanceof Object && "sha256" in value,
  "Joignez un fichier.",
)

/** The bytes of a file sent as Base64 text among JSON fields. */
export const base64Bytes = z
  .base64()
  .min(1, "Ce fichier est vide.")
  .transform((text) => Buffer.from(text, "base64"))
