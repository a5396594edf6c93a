import { frAuthError } from "../access/frAuthError.ts"
import { hostedAuthModule, type HostedAuth } from "../access/hostedAuth.ts"
import { tokenFromPastedLink } from "../access/signInTokens.ts"
import { openSignupAttribution } from "./signupAttribution.ts"

/** What the service verifies: a code goes with its address, the token of a pasted link says it all. */
function verification(type: "signup" | "recovery", email: string, codeOrLink: string) {
  const token_hash = tokenFromPastedLink(codeOrLink)
  return token_hash ? { type, token_hash } : { type, email: email.trim(), token: codeOrLink.trim() }
}

/** Confirms a new user's address; the user signs in afterwards. */
export async function confirmSignup(
  email: string,
  codeOrLink: string,
  attribution = false,
  hosted: HostedAuth = hostedAuthModule,
): Promise<{ error: string | null }> {
  const client = await hosted.hostedAuthClient()
  const { data, error } = await client.auth.verifyOtp(verification("signup", email, codeOrLink))
  if (error) return { error: frAuthError(error.message) }
  if (attribution && data.session?.user.email_confirmed_at) await openSignupAttribution(client)
  await hosted.signOut().catch(() => undefined)
  return { error: null }
}

/** Replaces a forgotten password; the session opened for it stays. */
export async function confirmPasswordReset(
  email: string,
  codeOrLink: string,
  newPassword: string,
  hosted: HostedAuth = hostedAuthModule,
): Promise<{ error: string | null }> {
  const { auth } = await hosted.hostedAuthClient()
  const verified = await auth.verifyOtp(verification("recovery", email, codeOrLink))
  if (verified.error) return { error: frAuthError(verified.error.message) }
  const { error } = await auth.updateUser({ password: newPassword })
  if (!error) return { error: null }
  await hosted.signOut().catch(() => undefined)
  return { error: frAuthError(error.message) }
}
