/*
 * Asks a new user for the code received by e-mail and confirms the sign-up with it. The form holds
 * the code, the optional attribution choice and one message, which sending, confirming and
 * resending replace in turn. A message placed at "code" goes to the text field, and one without a
 * place goes to the line at the top. Success is handed to the parent through `onConfirmed`.
 */
import { Button, Checkbox } from "antd"
import { useState, type FormEvent } from "react"
import { useTranslation } from "react-i18next"
import { hostedAuthModule } from "../../access/hostedAuth.ts"
import { confirmSignup } from "../confirmCodes.ts"
import { MessageLine } from "./MessageLine.tsx"
import { failure, success, type PageMessage } from "./pageMessage.ts"
import { TextField } from "./TextField.tsx"

/** The code sent to a new user's address, or the link of that e-mail. */
export function ConfirmationStep({ email, onConfirmed }: { email: string; onConfirmed(): void }) {
  const { t } = useTranslation()
  const [code, setCode] = useState("")
  // Starts unticked, so linking the sign-up to a site visit takes an explicit choice; it is passed
  // on with the code.
  const [attribution, setAttribution] = useState(false)
  const [confirming, setConfirming] = useState(false)
  // Starts with a success message, because the code was sent before this step appeared.
  const [message, setMessage] = useState<PageMessage | null>(() => success(t("register.codeSent")))

  async function confirm(event: FormEvent) {
    event.preventDefault()
    // Enter can submit the form again while a confirmation is running; a second request with the
    // same code is stopped here.
    if (confirming) return
    // A code made of spaces counts as empty, and no request is made.
    if (!code.trim()) return setMessage(failure(t("register.errors.codeEmpty"), "code"))
    setConfirming(true)
    try {
      const { error } = await confirmSignup(email, code, attribution)
      // Returns with `confirming` still set, so the button stays busy while the parent moves on.
      if (!error) return onConfirmed()
      setMessage(failure(error, "code"))
    } catch {
      setMessage(failure(t("register.errors.networkError")))
    }
    // Reached after a failure only, to let the user try again.
    setConfirming(false)
  }

  // Leaves the typed code in place and replaces whatever message was shown, including an error
  // about the code.
  async function resend() {
    try {
      const { error } = await hostedAuthModule.resendSignupCode(email)
      setMessage(error ? failure(error) : success(t("register.codeSent")))
    } catch {
      setMessage(failure(t("register.errors.networkError")))
    }
  }

  return (
    <form noValidate onSubmit={confirm}>
      <MessageLine message={message} />
      <p className="sign-in-hint">{t("register.codeHint", { email })}</p>
      <TextField
        name="code"
        label={t("register.codeLabel")}
        placeholder={t("register.codePlaceholder")}
        autoComplete="one-time-code"
        autoFocus
        value={code}
        onText={setCode}
        message={message}
      />
      <Checkbox
        className="sign-in-attribution"
        checked={attribution}
        onChange={(event) => setAttribution(event.target.checked)}
      >
        Facultatif : relier mon inscription à ma visite du site pour aider Orvel à comprendre comment je l’ai
        découvert. Mon navigateur s’ouvrira après confirmation. Aucun e-mail ni document n’est transmis aux
        plateformes publicitaires.
      </Checkbox>
      <Button htmlType="submit" type="primary" block loading={confirming}>
        {t(confirming ? "register.confirming" : "register.confirmCode")}
      </Button>
      <p className="sign-in-other">
        <button type="button" className="sign-in-link" disabled={confirming} onClick={resend}>
          {t("register.resendVerification")}
        </button>
      </p>
    </form>
  )
}
