/*
 * Checks the refusals of the registration form: which error is given first and at which field,
 * then the comparison of the two passwords.
 */
import { expect, test } from "vitest"
import { registrationRefusal } from "./registrationRules.ts"

test.each([
  ["", "Abcdef1!", "empty", "email"],
  ["a@b.fr", "", "empty", "password"],
  ["a@b", "Abcdef1!", "emailInvalid", "email"],
  ["a b@c.fr", "Abcdef1!", "emailInvalid", "email"],
  ["a@b@c.fr", "Abcdef1!", "emailInvalid", "email"],
  ["a@b.fr", "Abcde1!", "passwordWeak", "password"],
  ["a@b.fr", "abcdef1!", "passwordWeak", "password"],
  ["a@b.fr", "ABCDEF1!", "passwordWeak", "password"],
  ["a@b.fr", "Abcdefg!", "passwordWeak", "password"],
  ["a@b.fr", "Abcdefg1", "passwordWeak", "password"],
])("%s with %s is refused as %s", (email, password, error, at) => {
  // The confirmation repeats the password, so no row can fail as a mismatch. Each weak password
  // breaks a single rule: "Abcde1!" has every kind of character but only seven of them.
  expect(registrationRefusal({ email, password, confirmation: password })).toEqual({ error, at })
})

test("a strong password typed twice passes, typed differently does not", () => {
  const form = { email: "a@b.fr", password: "Abcdef1!", confirmation: "Abcdef1!" }
  expect(registrationRefusal(form)).toBeUndefined()
  // Strength is asked of the password alone, so the shorter confirmation is a mismatch and not a
  // weak password.
  expect(registrationRefusal({ ...form, confirmation: "Abcdef1" })?.error).toBe("passwordMismatch")
})
