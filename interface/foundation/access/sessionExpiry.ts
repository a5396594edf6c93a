import { dispatchWindowEvent, onWindowEvent } from "../state/windowEvents.ts"
import { sessionStore } from "../storage/safeStorage.ts"

const EXPIRED_FLAG = "orvel_session_expiree"

export class SessionExpiredError extends Error {
  override readonly name = "SessionExpiredError"
  readonly code = "SESSION_EXPIRED"
  constructor() {
    super("Votre session a expiré. Reconnectez-vous pour continuer.")
  }
}

/** Tells the page that nobody is signed in any more; the flag lets the sign-in page say why it is shown. */
export function signalSessionExpired(): void {
  if (typeof window === "undefined") return
  sessionStore.set(EXPIRED_FLAG, "1")
  dispatchWindowEvent("orvel:session-expiree")
}

export function createSessionExpiredError(): SessionExpiredError {
  signalSessionExpired()
  return new SessionExpiredError()
}

export function onSessionExpired(listener: () => void): () => void {
  return onWindowEvent("orvel:session-expiree", listener)
}

/** What to tell the user after an expiry; once. */
export function takeSessionExpiredNotice(): string | undefined {
  if (sessionStore.get(EXPIRED_FLAG) !== "1") return undefined
  sessionStore.set(EXPIRED_FLAG, null)
  return "Votre session a expiré. Reconnectez-vous pour reprendre où vous en étiez."
}
