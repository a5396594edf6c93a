/*
 * Checks the floor of 1 Ko, the rounding, and the change to Mo at 1,048,576 bytes.
 */
import { expect, test } from "vitest"
import { formatFileSize } from "./formatFileSize.ts"

test.each([
  [0, "1 Ko"],
  [1536, "2 Ko"],
  [1_048_576, "1,0 Mo"],
  [1_572_864, "1,5 Mo"],
])("%i bytes are %s", (bytes, text) => expect(formatFileSize(bytes)).toBe(text))
