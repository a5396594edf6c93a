/*
 * Replaces a forgotten password in two stages within one form: first it sends a code to the
 * address typed in the sign-in form above, then it takes the code with a new password. `codeSent`
 * selects the stage, and with it the fields, the texts and what submitting does. Messages belong
 * to the parent, because some of them point at the sign-in form's own field. Both requests run
 * through `request`, which handles the busy state and unexpected errors.
 */
import { Button } from "antd"
import { useState } from "react"
import { hostedAuthModule } from "../../access/hostedAuth.ts"
import { confirmPasswordReset } from "../confirmCodes.ts"
import { MessageLine } from "./MessageLine.tsx"
import { failure, success, type PageMessage } from "./pageMessage.ts"
import { PasswordField } from "./PasswordField.tsx"
import { TextField } from "./TextField.tsx"

interface PasswordResetPanelProps {
  /** As typed in the sign-in form above. */
  email: string
  /**
   * Its place decides where it appears: "reset" in this panel's line, "reset-code" and
   * "new-password" at their fields.
   */
  message: PageMessage | null
  onMessage(message: PageMessage | null): void
  /** The new password is in force. */
  onDone(): void
}

export function PasswordResetPanel({ email, message, onMessage, onDone }: PasswordResetPanelProps) {
  // Is not set back to false, so a failed resend leaves the code and password fields on screen.
  const [codeSent, setCodeSent] = useState(false)
  const [code, setCode] = useState("")
  const [newPassword, setNewPassword] = useState("")
  const [passwordShown, setPasswordShown] = useState(false)
  const [busy, setBusy] = useState(false)

  /** Runs one request; what it throws is said after the beginning given. */
  async function request(beginning: string, run: () => Promise<void>) {
    setBusy(true)
    try {
      await run()
    } catch (error) {
      // An Error with an empty message, or a thrown value that is no Error, gets the standard
      // reason. A lost connection while sending may read "Envoi impossible : Failed to fetch".
      const reason = (error instanceof Error && error.message) || "service d’authentification injoignable"
      onMessage(failure(`${beginning} : ${reason}`, "reset"))
    } finally {
      // Runs after success and failure alike, so the form is never left locked.
      setBusy(false)
    }
  }

  function sendCode() {
    // The address is edited outside this panel, so the message is placed at "username" and not at
    // "reset".
    if (!email.trim()) return onMessage(failure("Saisissez d’abord votre email ci-dessus.", "username"))
    // `void` marks the promise as left unawaited on purpose: `request` catches what the callback
    // throws.
    void request("Envoi impossible", async () => {
      // A refusal comes back as a value, while a lost connection may throw and is then worded by
      // `request`.
      const { error } = await hostedAuthModule.sendPasswordReset(email)
      if (error) return onMessage(failure(`Envoi impossible : ${error}`, "reset"))
      // Set only after the service has accepted the request, so a first refusal keeps the form at
      // the address stage.
      setCodeSent(true)
      onMessage(
        success(
          "Si un compte existe pour cet email, un code vient d’être envoyé. Saisissez-le ci-dessous.",
          "reset",
        ),
      )
    })
  }

  function changePassword() {
    // Checked locally first, so an incomplete form costs no request.
    const refusal = refusalOf(email, code, newPassword)
    if (refusal) return onMessage(refusal)
    void request("Échec", async () => {
      const { error } = await confirmPasswordReset(email, code, newPassword)
      // On success no message is set here; what comes next is up to the parent.
      if (error) onMessage(failure(error, "reset"))
      else onDone()
    })
  }

  return (
    <form
      className="sign-in-reset"
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
        // Enter submits whatever the button shows, so a running request is checked for here. The
        // stage then picks the action.
        if (!busy) (codeSent ? changePassword : sendCode)()
      }}
    >
      <p>
        {codeSent
          ? "Relevez votre email depuis n’importe quel appareil, puis collez ici le code — ou le lien de réinitialisation — accompagné de votre nouveau mot de passe."
          : "Saisissez votre email ci-dessus, puis demandez un code de réinitialisation."}
      </p>
      <MessageLine message={message} at="reset" />
      {codeSent && (
        <>
          <TextField
            name="reset-code"
            label="Code ou lien de réinitialisation"
            placeholder="Code reçu par email (ou lien collé)"
            autoComplete="one-time-code"
            autoFocus
            value={code}
            onText={setCode}
            message={message}
          />
          <PasswordField
            name="new-password"
            label="Nouveau mot de passe"
            placeholder="Nouveau mot de passe (8 caractères min.)"
            autoComplete="new-password"
            value={newPassword}
            onText={setNewPassword}
            shown={passwordShown}
            onShow={setPasswordShown}
            message={message}
          />
        </>
      )}
      <Button htmlType="submit" type="primary" block loading={busy}>
        {codeSent ? "Valider le nouveau mot de passe" : busy ? "Envoi…" : "M’envoyer un code"}
      </Button>
      {codeSent && !busy && (
        <p className="sign-in-other">
          <button type="button" className="sign-in-link" onClick={sendCode}>
            Renvoyer un code
          </button>
        </p>
      )}
    </form>
  )
}

/**
 * Returns the first problem found, in the order the user fills things in, or undefined when the
 * request may be sent.
 */
function refusalOf(email: string, code: string, newPassword: string): PageMessage | undefined {
  if (!email.trim()) return failure("Saisissez d’abord votre email ci-dessus.", "username")
  // One text covers both gaps, but it is placed at the field that is missing: a blank code points
  // to "reset-code", a code without a password to "new-password".
  if (!code.trim() || !newPassword)
    return failure(
      "Saisissez le code reçu et votre nouveau mot de passe.",
      code.trim() ? "new-password" : "reset-code",
    )
  // Seven characters are refused and eight pass. The password is not trimmed, so spaces count
  // towards its length.
  if (newPassword.length < 8)
    return failure("Le nouveau mot de passe doit faire au moins 8 caractères.", "new-password")
  return undefined
}
