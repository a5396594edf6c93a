import { useEffect, useMemo, useState } from "react"
import { authFetch } from "../../access/authFetch.ts"
import { backendBaseUrl } from "../../access/backendBaseUrl.ts"
import { STORAGE_KEYS } from "../../state/storageKeys.ts"
import { userGet, userSet } from "../../storage/userStorage.ts"
import { TERMS_VERSION } from "./termsVersion.ts"

type UserId = string | null | undefined

/** Has the backend keep the acceptance as the user's proof; answers whether it did. */
export async function recordTermsAcceptance(version: string, userId: UserId): Promise<boolean> {
  try {
    const response = await authFetch(`${backendBaseUrl}/api/user/cgu-accept`, {
      method: "POST",
      headers: { "content-type": "application/json" },
      body: JSON.stringify({ version }),
    })
    if (response.ok) userSet(STORAGE_KEYS.CGU_PROOF_VERSION, userId, version)
    return response.ok
  } catch {
    return false
  }
}

/** A proof that did not reach the backend at the acceptance is sent again later. */
export async function resendTermsProofIfMissing(version: string, userId: UserId): Promise<void> {
  const accepted = userGet(STORAGE_KEYS.CGU_ACCEPTED_VERSION, userId) === version
  const proved = userGet(STORAGE_KEYS.CGU_PROOF_VERSION, userId) === version
  if (accepted && !proved) await recordTermsAcceptance(version, userId)
}

export function acceptTerms(userId: UserId, now = new Date()): void {
  userSet(STORAGE_KEYS.CGU_ACCEPTED_AT, userId, now.toISOString())
  userSet(STORAGE_KEYS.CGU_ACCEPTED_VERSION, userId, TERMS_VERSION)
  void recordTermsAcceptance(TERMS_VERSION, userId)
}

/** Whether the user has yet to accept the current terms. */
export function useTermsReconsent(enabled = true, userId?: string) {
  const missing = useMemo(
    () => enabled && userGet(STORAGE_KEYS.CGU_ACCEPTED_VERSION, userId) !== TERMS_VERSION,
    [enabled, userId],
  )
  // The storage may refuse to keep the acceptance: it holds for this window all the same.
  const [acceptedBy, setAcceptedBy] = useState<string | null | undefined>(null)

  useEffect(() => {
    if (enabled && userId) void resendTermsProofIfMissing(TERMS_VERSION, userId)
  }, [enabled, userId])

  return {
    showCguReconsent: missing && acceptedBy !== userId,
    acceptCgu() {
      acceptTerms(userId)
      setAcceptedBy(userId)
    },
  }
}
