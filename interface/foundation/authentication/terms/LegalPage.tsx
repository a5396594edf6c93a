/*
 * Lays out the terms as one article: who publishes them, six sections of text and a footer with
 * the version and its date. The wording comes from the translations, while the two mail addresses
 * come from the deployment settings and the version from its own module, so each can change
 * without the others.
 */
import { useTranslation } from "react-i18next"
import { deploymentSettings } from "../../access/deploymentSettings.ts"
import { LabelledLine } from "../../links/LabelledLine.tsx"
import { MailAddressLink } from "../../links/MailAddressLink.tsx"
import { TERMS_DATE, TERMS_VERSION } from "./termsVersion.ts"
import "./terms.css"

/**
 * Each name gives two keys: "host" reads its label at editor.host and its text at
 * editor.hostValue. A new row needs both in the translations.
 */
const EDITOR_ROWS = ["company", "siret", "headquarters", "publisher", "host"] as const

/** The terms of use, in the settings and in the window that asks for a new acceptance. */
export function LegalPage() {
  // The prefix is put before each key below: "s1.title" is looked up as settings.legal.s1.title.
  const { t, i18n } = useTranslation("translation", { keyPrefix: "settings.legal" })
  const { contactAddress, dataProtectionAddress } = deploymentSettings
  const date = new Intl.DateTimeFormat(i18n.language, { dateStyle: "long" }).format(new Date(TERMS_DATE))

  return (
    <article className="terms">
      <h1>{t("pageTitle")}</h1>
      <section className="terms-editor">
        <h2>{t("editor.title")}</h2>
        {EDITOR_ROWS.map((row) => (
          <LabelledLine key={row} label={t(`editor.${row}`)}>
            {t(`editor.${row}Value`)}
          </LabelledLine>
        ))}
        <LabelledLine label={t("editor.contact")}>
          <MailAddressLink email={contactAddress} />
        </LabelledLine>
        <LabelledLine label={t("editor.dpo")}>
          <MailAddressLink email={dataProtectionAddress} />
        </LabelledLine>
        <small>{t("editor.dpia", { email: dataProtectionAddress })}</small>
      </section>

      <Section title={t("s1.title")} texts={[t("s1.body")]} />
      <Section title={t("s2.title")} texts={[t("s2.body1"), t("s2.body2")]} warning />
      <Section title={t("s3.title")} texts={[t("s3.body1"), t("s3.body2")]} />
      <Section title={t("s4.title")} texts={[t("s4.body")]} />
      <Section title={t("s5.title")} texts={[t("s5.body")]} />
      <section>
        <h2>{t("s6.title")}</h2>
        <p>
          {t("s6.body")} <MailAddressLink email={dataProtectionAddress} />
        </p>
      </section>
      <footer>{t("footer", { version: TERMS_VERSION, date })}</footer>
    </article>
  )
}

/**
 * The paragraphs are keyed by their own text, so two equal ones in the same section would clash.
 */
function Section({ title, texts, warning }: { title: string; texts: string[]; warning?: boolean }) {
  return (
    <section className={warning ? "terms-warning" : undefined}>
      <h2>{title}</h2>
      {texts.map((text) => (
        <p key={text}>{text}</p>
      ))}
    </section>
  )
}
