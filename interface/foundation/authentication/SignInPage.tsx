/*
 * Signs a user in, and lets one who forgot the password set a new one in a panel below the form.
 * One message state serves the form, the reset panel and the message line, so a new message
 * replaces the last. The first message comes from an expired session or from the registration
 * page. A successful login does not navigate by itself: the page redirects once the auth status
 * becomes authenticated. The submit button stands outside the form and is tied to it by the id
 * "sign-in".
 */
import { Button, Checkbox, Spin, type InputRef } from "antd"
import { useEffect, useRef, useState, type FormEvent } from "react"
import { useTranslation } from "react-i18next"
import { Link, Navigate, useLocation, useNavigate } from "react-router"
import { takeSessionExpiredNotice } from "../access/sessionExpiry.ts"
import { useAuth } from "./AuthProvider.tsx"
import { MessageLine } from "./signIn/MessageLine.tsx"
import { failure, success, type PageMessage } from "./signIn/pageMessage.ts"
import { PasswordField } from "./signIn/PasswordField.tsx"
import { PasswordResetPanel } from "./signIn/PasswordResetPanel.tsx"
import { readRememberedAddress, rememberAddress } from "./signIn/rememberedAddress.ts"
import { SignInCard } from "./signIn/SignInCard.tsx"
import { TextField } from "./signIn/TextField.tsx"

const ERROR_SHOWN_MS = 5_000
/**
 * These codes have translated texts under login.errors. With another code, the service's message
 * is shown, or the general text when that is empty.
 */
const EXPLAINED_FAILURES = ["invalidCredentials", "tooManyAttempts", "networkError", "serverError"] as const

/** What the registration page hands over. */
export interface RegisteredState {
  registeredEmail: string
  emailVerified: boolean
}

export default function LoginPage() {
  const { t } = useTranslation()
  const { status, login } = useAuth()
  const navigate = useNavigate()
  // Null on a direct visit; the type is only asserted, as router state is untyped.
  const registered = useLocation().state as RegisteredState | null

  // Read once per mount, so rememberAddress cannot change the starting values while the page is
  // open.
  const [remembered] = useState(readRememberedAddress)
  // An address just registered wins over a remembered one.
  const [email, setEmail] = useState(registered?.registeredEmail ?? remembered ?? "")
  const [password, setPassword] = useState("")
  const [passwordShown, setPasswordShown] = useState(false)
  const [remember, setRemember] = useState(remembered !== undefined)
  const [resetting, setResetting] = useState(false)
  const [submitting, setSubmitting] = useState(false)

  const [firstMessage] = useState(() => {
    // Taken even when a registration message wins below; otherwise the old notice would turn up on
    // a later visit.
    const expired = takeSessionExpiredNotice()
    if (registered)
      return success(t(registered.emailVerified ? "login.registeredReady" : "login.registeredVerify"))
    return expired ? failure(expired) : null
  })
  const [message, setMessage] = useState<PageMessage | null>(firstMessage)

  useEffect(() => {
    // Only errors that arise on the page fade. The opening message is recognised by identity and
    // stays until something replaces it, as do successes. A new message clears the running timer,
    // so each error gets its full five seconds.
    if (message?.type !== "error" || message === firstMessage) return
    const timer = setTimeout(() => setMessage(null), ERROR_SHOWN_MS)
    return () => clearTimeout(timer)
  }, [message, firstMessage])

  // Told once: a reload must not tell it again.
  useEffect(() => {
    // Replacing the entry drops its state but not the message or the address, which were copied
    // into component state on mount.
    if (registered) void navigate("/login", { replace: true })
  }, [registered, navigate])

  const emailInput = useRef<InputRef>(null)
  const passwordInput = useRef<InputRef>(null)

  async function submit(event: FormEvent) {
    event.preventDefault()
    const username = email.trim()
    if (!username || !password) {
      ;(username ? passwordInput : emailInput).current?.focus()
      // The field named here is the one just focused: a blank address comes first, and a missing
      // password is pointed out only once there is an address. The password is not trimmed, so
      // blanks in it count.
      return setMessage(failure(t("login.errors.empty"), username ? "password" : "username"))
    }
    setSubmitting(true)
    setMessage(null)
    const answer = await login({ username, password, remember })
    // Null forgets a stored address when the box is unticked. The button stays in its loading
    // state, because the redirect is about to take the page away.
    if (answer.success) return rememberAddress(remember ? username : null)
    setSubmitting(false)
    const known = EXPLAINED_FAILURES.find((code) => code === answer.code)
    setMessage(failure(known ? t(`login.errors.${known}`) : answer.message || t("login.errors.unknown")))
  }

  // Called by the reset panel after the change. The old password is emptied so that it cannot be
  // sent again, and the focus goes where the new one is to be typed.
  function passwordChanged() {
    setResetting(false)
    setPassword("")
    setMessage(success("Mot de passe modifié. Connectez-vous avec le nouveau."))
    passwordInput.current?.focus()
  }

  if (status === "checking") return <Spin fullscreen />
  if (status === "authenticated") return <Navigate to="/guid" replace />
  return (
    <SignInCard
      windowTitle={t("login.pageTitle")}
      title={t("login.brand")}
      subtitle={t("login.subtitle")}
      languages
      footer={
        <>
          <strong>{t("login.footerPrimary")}</strong>
          <span>{t("login.footerSecondary")}</span>
        </>
      }
    >
      <form id="sign-in" noValidate onSubmit={submit}>
        <TextField
          ref={emailInput}
          name="username"
          type="email"
          label={t("login.username")}
          placeholder={t("login.usernamePlaceholder")}
          autoComplete="username"
          autoFocus
          value={email}
          onText={setEmail}
          message={message}
        />
        <PasswordField
          ref={passwordInput}
          name="password"
          label={t("login.password")}
          placeholder={t("login.passwordPlaceholder")}
          autoComplete="current-password"
          value={password}
          onText={setPassword}
          shown={passwordShown}
          onShow={setPasswordShown}
          message={message}
        />
        <div className="sign-in-options">
          <Checkbox checked={remember} onChange={(event) => setRemember(event.target.checked)}>
            {t("login.rememberMe")}
          </Checkbox>
          <button
            type="button"
            className="sign-in-link"
            aria-expanded={resetting}
            onClick={() => {
              setResetting(!resetting)
              // A message from the form would otherwise show beside the panel's fields, and the
              // reverse on closing.
              setMessage(null)
            }}
          >
            Mot de passe oublié ?
          </button>
        </div>
      </form>
      {resetting && (
        <PasswordResetPanel email={email} message={message} onMessage={setMessage} onDone={passwordChanged} />
      )}
      <MessageLine message={message} />
      <Button
        form="sign-in"
        htmlType="submit"
        type={resetting ? "default" : "primary"}
        block
        loading={submitting}
      >
        {t(submitting ? "login.submitting" : "login.submit")}
      </Button>
      <p className="sign-in-other">
        {t("login.noAccount")} <Link to="/register">{t("login.createAccount")}</Link>
      </p>
    </SignInCard>
  )
}
