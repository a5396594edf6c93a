/*
 * Shows a signed-in user the one obstacle left on the account. An unconfirmed address comes before
 * a missing approval, and the first can be acted on here by sending the message again.
 */
import { useState } from "react"
import { useTranslation } from "react-i18next"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"

/** What keeps a new account from working: its address to confirm, else its approval to wait for. */
export function EmailVerificationBanner() {
  const { t } = useTranslation()
  const { user, resendVerification } = useAuth()
  const [sending, setSending] = useState<"no" | "under-way" | "done">("no")
  const [failure, setFailure] = useState("")
  if (!user) return null

  // Compared with false, so an account whose state is undefined gets no banner.
  if (user.emailVerified === false) {
    const resend = async () => {
      setSending("under-way")
      const { success, message = "" } = await resendVerification()
      setFailure(success ? "" : message)
      // Success replaces the button with a confirmation; failure enables it again beside the
      // message, for another try.
      setSending(success ? "done" : "no")
    }
    return (
      <p className="frame-banner" role="status">
        {t("register.verifyEmailBanner")}{" "}
        {sending === "done" ? (
          t("register.resendVerificationSent")
        ) : (
          <button type="button" disabled={sending === "under-way"} onClick={() => void resend()}>
            {t("register.resendVerification")}
          </button>
        )}
        {failure && <strong> {failure}</strong>}
      </p>
    )
  }
  if (user.approved === false)
    return (
      <p className="frame-banner" role="status">
        {t("register.pendingBanner")}
      </p>
    )
  return null
}
