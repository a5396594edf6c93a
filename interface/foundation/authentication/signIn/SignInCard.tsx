/*
 * Draws the frame that a page fills with its own controls: an optional language choice, a logo, a
 * heading, the children, and an optional footer under the card. While mounted it also changes two
 * things outside its tree, a class on the body and the window's title, and takes both back when it
 * leaves.
 */
import { ConfigProvider } from "antd"
import { useEffect, type ReactNode } from "react"
import { LanguageSelect } from "./LanguageSelect.tsx"
import "./signIn.css"

const TALL_CONTROLS = { token: { controlHeight: 40 } }

interface SignInCardProps {
  windowTitle: string
  title: string
  subtitle: string
  languages?: boolean
  children: ReactNode
  /** Under the card. */
  footer?: ReactNode
}

/** The one card of the sign-in and registration pages, alone in the window. */
export function SignInCard({ windowTitle, title, subtitle, languages, children, footer }: SignInCardProps) {
  useEffect(() => {
    document.body.classList.add("login-page-active")
    return () => document.body.classList.remove("login-page-active")
  }, [])
  useEffect(() => {
    // When windowTitle changes, the cleanup runs first, so this reads the title from before the
    // card again and not the card's own last one.
    const previous = document.title
    document.title = windowTitle
    return () => void (document.title = previous)
  }, [windowTitle])

  return (
    <div className="sign-in">
      <main className="sign-in-column">
        <section className="sign-in-card">
          {languages && <LanguageSelect />}
          <header className="sign-in-header">
            <span className="sign-in-logo" aria-hidden />
            <h1>{title}</h1>
            <p>{subtitle}</p>
          </header>
          <ConfigProvider theme={TALL_CONTROLS}>{children}</ConfigProvider>
        </section>
        {footer && <footer className="sign-in-footer">{footer}</footer>}
      </main>
    </div>
  )
}
