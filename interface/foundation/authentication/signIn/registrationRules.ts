export interface RegistrationForm {
  email: string
  password: string
  confirmation: string
}

/** The end of the key of its text. */
type RegistrationError = "empty" | "emailInvalid" | "passwordWeak" | "passwordMismatch"

/** The first thing to mend, and the field it is about. */
export function registrationRefusal({
  email,
  password,
  confirmation,
}: RegistrationForm): { error: RegistrationError; at: keyof RegistrationForm } | undefined {
  if (!email || !password) return { error: "empty", at: email ? "password" : "email" }
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) return { error: "emailInvalid", at: "email" }
  if (!isStrongPassword(password)) return { error: "passwordWeak", at: "password" }
  if (confirmation !== password) return { error: "passwordMismatch", at: "confirmation" }
  return undefined
}

function isStrongPassword(password: string): boolean {
  return (
    password.length >= 8 && [/[a-z]/, /[A-Z]/, /[0-9]/, /[^a-zA-Z0-9]/].every((kind) => kind.test(password))
  )
}
