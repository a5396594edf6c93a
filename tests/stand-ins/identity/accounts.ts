/*
 * Keeps accounts and sessions in memory and answers sign-up, sign-in, refresh and code
 * verification as an identity service would, throwing `IdentityError` for refusals. An account can
 * sign in once it is confirmed, either at creation or through a code that `sendCode` stores and
 * `codeSentTo` reads. `signIn` and `verify` both end in `open`, which registers a session and has
 * `sessionAnswer` issue its tokens; `refresh` renews them for the same session. `sessionOf` leads
 * from an access token back to the session, as long as that is still registered. Each call of
 * `createAccounts` has its own secret and its own state.
 */
import { createHmac, randomBytes, randomInt, randomUUID } from "node:crypto"

export interface AccountCreation {
  email: string
  password: string
  name?: string
  role?: "admin" | "superadmin"
  /** The firm; without one the application asks for it at the first sign-in. */
  tenantId?: string
  /**
   * Leaving this out gives a confirmed account; only an explicit `false` leaves it unconfirmed.
   */
  confirmed?: boolean
}

type CodeType = "signup" | "recovery"

interface Account extends AccountCreation {
  id: string
  confirmedAt?: string
  /**
   * One code at most is pending: a new one replaces it, whatever its type, and a successful
   * `verify` removes it.
   */
  code?: { type: CodeType; digits: string; hash: string }
}

interface Session {
  id: string
  account: Account
  /**
   * Replaced with each answer, so only the latest one is accepted by `refresh`.
   */
  refreshToken: string
}

export class IdentityError extends Error {
  readonly status: number
  readonly code: string
  constructor(status: number, code: string, message: string) {
    super(message)
    this.status = status
    this.code = code
  }
}

/** The accounts and sessions of the identity service, in memory. */
export function createAccounts() {
  const secret = randomBytes(32)
  const accounts = new Map<string, Account>()
  const sessions = new Map<string, Session>()
  let accessTokenSeconds = 3_600

  const find = (email: string) => accounts.get(email.toLowerCase())

  function create(given: AccountCreation): Account {
    const email = given.email.toLowerCase()
    const account: Account = { ...given, email, id: randomUUID() }
    if (given.confirmed !== false) account.confirmedAt = new Date().toISOString()
    // An account with the same address is replaced, which is why `signUp` looks for one first.
    accounts.set(email, account)
    return account
  }

  // The view given to clients, without the password or the pending code. `sessionAnswer` copies
  // its `app_metadata` into the token, so firm and role travel there too.
  function user(account: Account) {
    return {
      id: account.id,
      aud: "authenticated",
      role: "authenticated",
      email: account.email,
      email_confirmed_at: account.confirmedAt,
      app_metadata: { provider: "email", tenant_id: account.tenantId, role: account.role },
      user_metadata: { name: account.name },
      identities: [],
      created_at: "2025-01-06T08:00:00.000Z",
    }
  }

  // Builds a JWT: header and payload in base64url, then an HMAC-SHA256 over both. Equal payloads
  // give equal tokens under one secret, and `sessionOf` relies on that.
  function signed(payload: object): string {
    const part = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url")
    const body = `${part({ alg: "HS256", typ: "JWT" })}.${part(payload)}`
    return `${body}.${createHmac("sha256", secret).update(body).digest("base64url")}`
  }

  /** The answer that opens a session, or carries it on with new tokens. */
  function sessionAnswer(session: Session) {
    session.refreshToken = randomBytes(9).toString("base64url")
    const { account } = session
    // In seconds, as `exp` requires: a token issued at second 1000 with the initial duration
    // expires at 4600.
    const expires_at = Math.floor(Date.now() / 1000) + accessTokenSeconds
    const claims = { sub: account.id, email: account.email, session_id: session.id, exp: expires_at }
    return {
      access_token: signed({ ...claims, app_metadata: user(account).app_metadata }),
      token_type: "bearer",
      expires_in: accessTokenSeconds,
      expires_at,
      refresh_token: session.refreshToken,
      user: user(account),
    }
  }

  function open(account: Account) {
    const session = { id: randomUUID(), account, refreshToken: "" }
    sessions.set(session.id, session)
    return sessionAnswer(session)
  }

  function sendCode(email: string, type: CodeType): void {
    const account = find(email)
    // An unknown address gets no code and raises no error. Padding keeps six digits, so 42 becomes
    // 000042.
    if (account)
      account.code = {
        type,
        digits: String(randomInt(1_000_000)).padStart(6, "0"),
        hash: randomBytes(28).toString("hex"),
      }
  }

  return {
    create,
    user,
    sendCode,

    signUp({ email, password }: AccountCreation) {
      // Signing up again keeps the existing account and its first password. It gets a new code
      // while unconfirmed and none afterwards.
      const account = find(email) ?? create({ email, password, confirmed: false })
      if (!account.confirmedAt) sendCode(email, "signup")
      return user(account)
    },

    signIn(email: string, password: string) {
      const account = find(email)
      // An unknown address and a wrong password give the same error. Only the right password
      // reveals that the address is unconfirmed.
      if (account?.password !== password)
        throw new IdentityError(400, "invalid_credentials", "Invalid login credentials")
      if (!account.confirmedAt) throw new IdentityError(400, "email_not_confirmed", "Email not confirmed")
      return open(account)
    },

    refresh(refreshToken: string) {
      const session = [...sessions.values()].find((candidate) => candidate.refreshToken === refreshToken)
      if (!session)
        throw new IdentityError(
          400,
          "refresh_token_not_found",
          "Invalid Refresh Token: Refresh Token Not Found",
        )
      return sessionAnswer(session)
    },

    verify({ type, email, token, token_hash }: Record<string, string | undefined>) {
      // A hash is enough by itself and takes precedence; otherwise address and digits must both
      // match. With no `token`, an account without a code matches too, since both sides are
      // undefined, and the next check refuses it.
      const account = [...accounts.values()].find(({ code, email: address }) =>
        token_hash ? code?.hash === token_hash : address === email?.toLowerCase() && code?.digits === token,
      )
      if (!account?.code || account.code.type !== type)
        throw new IdentityError(403, "otp_expired", "Token has expired or is invalid")
      // A code works once. A recovery code also confirms an unconfirmed address, while an earlier
      // confirmation date is kept.
      account.code = undefined
      account.confirmedAt ??= new Date().toISOString()
      return open(account)
    },

    changePassword(account: Account, password: string) {
      if (account.password === password)
        throw new IdentityError(
          422,
          "same_password",
          "New password should be different from the old password.",
        )
      account.password = password
      return user(account)
    },

    /** The session of an `Authorization` header. */
    sessionOf(authorisation: string | undefined): Session {
      const token = authorisation?.replace(/^Bearer /, "") ?? ""
      const payload = JSON.parse(Buffer.from(token.split(".")[1] ?? "", "base64url").toString() || "{}") as {
        session_id?: string
        exp?: number
      }
      // Signing the decoded payload again must reproduce the token exactly, which works because
      // JSON keeps the order of the keys. A missing header ends here as an empty payload, and a
      // missing `exp` counts as expired.
      if (signed(payload) !== token || (payload.exp ?? 0) * 1000 <= Date.now())
        throw new IdentityError(403, "bad_jwt", "invalid JWT: token is expired or has invalid claims")
      // A valid signature is not enough: after `close` or `closeAll`, a token that has not expired
      // is refused here.
      const session = sessions.get(payload.session_id ?? "")
      if (!session)
        throw new IdentityError(
          403,
          "session_not_found",
          "Session from session_id claim in JWT does not exist",
        )
      return session
    },

    close: (session: Session) => void sessions.delete(session.id),
    closeAll: () => sessions.clear(),

    /** What the last e-mail to the address holds. */
    codeSentTo(email: string): { digits: string; hash: string } {
      // Once `verify` has used the code, there is nothing left to read and this throws.
      const code = find(email)?.code
      if (!code) throw new Error(`No code was sent to ${email}.`)
      return code
    },

    /** From now on, new access tokens last this long. */
    setAccessTokenSeconds: (seconds: number) => void (accessTokenSeconds = seconds),
  }
}
