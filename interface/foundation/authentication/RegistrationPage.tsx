/*
 * Creates an account from an address and a password typed twice, then leads to the sign-in page.
 * The fields are checked locally first, and only a form without a refusal reaches the register
 * call of the auth context. A success either finishes at once, when the address is already
 * verified, or swaps the form for the step that asks for the code sent by e-mail. Both ways end in
 * accountReady, which hands the address over in the navigation state.
 */
import { Button, Spin, type InputRef } from "antd"
import { useRef, useState, type FormEvent } from "react"
import { useTranslation } from "react-i18next"
import { Link, Navigate, useNavigate } from "react-router"
import { useAuth } from "./AuthProvider.tsx"
import type { RegisteredState } from "./SignInPage.tsx"
import type { SignInFailureCode } from "./signInService.ts"
import { ConfirmationStep } from "./signIn/ConfirmationStep.tsx"
import { MessageLine } from "./signIn/MessageLine.tsx"
import { failure, type PageMessage } from "./signIn/pageMessage.ts"
import { PasswordField } from "./signIn/PasswordField.tsx"
import { registrationRefusal } from "./signIn/registrationRules.ts"
import { SignInCard } from "./signIn/SignInCard.tsx"
import { TextField } from "./signIn/TextField.tsx"

/**
 * On registration, invalidCredentials means that the address is already in use, hence its text. A
 * code missing here falls back to the service's own message, then to a general text.
 */
const FAILURE_TEXTS: Partial<Record<SignInFailureCode, "emailTaken" | "tooManyAttempts" | "networkError">> = {
  invalidCredentials: "emailTaken",
  tooManyAttempts: "tooManyAttempts",
  networkError: "networkError",
}

export default function RegisterPage() {
  const { t } = useTranslation()
  const { status, register } = useAuth()
  const navigate = useNavigate()
  const [typedEmail, setTypedEmail] = useState("")
  const [password, setPassword] = useState("")
  const [confirmation, setConfirmation] = useState("")
  // Both password fields follow this one switch, but only the first gets the handler that changes
  // it.
  const [passwordShown, setPasswordShown] = useState(false)
  const [submitting, setSubmitting] = useState(false)
  const [codeSent, setCodeSent] = useState(false)
  const [message, setMessage] = useState<PageMessage | null>(null)
  const email = typedEmail.trim().toLowerCase()
  // The keys are the names a refusal gives in its "at", which lets submit focus the field at
  // fault.
  const inputs = {
    email: useRef<InputRef>(null),
    password: useRef<InputRef>(null),
    confirmation: useRef<InputRef>(null),
  }

  function accountReady() {
    // With replace, the Back button does not return to the completed form.
    const state: RegisteredState = { registeredEmail: email, emailVerified: true }
    void navigate("/login", { replace: true, state })
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    // The Enter key can submit again while a request is running; this keeps it to one call.
    if (submitting) return
    const refusal = registrationRefusal({ email, password, confirmation })
    if (refusal) {
      inputs[refusal.at].current?.focus()
      return setMessage(failure(t(`register.errors.${refusal.error}`), refusal.at))
    }
    setSubmitting(true)
    setMessage(null)
    const answer = await register({ email, password })
    setSubmitting(false)
    // An unverified address keeps the user here: setting codeSent shows the confirmation step,
    // which calls accountReady when done.
    if (answer.success) return answer.emailVerified ? accountReady() : setCodeSent(true)
    const known = FAILURE_TEXTS[answer.code]
    setMessage(
      failure(known ? t(`register.errors.${known}`) : answer.message || t("register.errors.unknown")),
    )
  }

  // These returns must stay below the hooks, since React needs the same hooks in the same order on
  // each render.
  if (status === "checking") return <Spin fullscreen />
  if (status === "authenticated") return <Navigate to="/guid" replace />
  return (
    <SignInCard
      windowTitle={t("register.pageTitle")}
      title={t("register.title")}
      subtitle={t("register.subtitle")}
    >
      {codeSent ? (
        <ConfirmationStep email={email} onConfirmed={accountReady} />
      ) : (
        <form noValidate onSubmit={submit}>
          <TextField
            ref={inputs.email}
            name="email"
            type="email"
            label={t("register.email")}
            placeholder={t("register.emailPlaceholder")}
            autoComplete="email"
            autoFocus
            value={typedEmail}
            onText={setTypedEmail}
            message={message}
          />
          <PasswordField
            ref={inputs.password}
            name="password"
            label={t("login.password")}
            placeholder={t("register.passwordPlaceholder")}
            autoComplete="new-password"
            value={password}
            onText={setPassword}
            shown={passwordShown}
            onShow={setPasswordShown}
            message={message}
          />
          <PasswordField
            ref={inputs.confirmation}
            name="confirmation"
            label={t("register.confirmPassword")}
            placeholder={t("register.confirmPasswordPlaceholder")}
            autoComplete="new-password"
            value={confirmation}
            onText={setConfirmation}
            shown={passwordShown}
            message={message}
          />
          <MessageLine message={message} />
          <Button htmlType="submit" type="primary" block loading={submitting}>
            {t(submitting ? "register.submitting" : "register.submit")}
          </Button>
        </form>
      )}
      <p className="sign-in-other">
        <Link to="/login">{t("register.haveAccount")}</Link>
      </p>
    </SignInCard>
  )
}
