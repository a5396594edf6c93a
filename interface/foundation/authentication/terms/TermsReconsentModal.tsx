/*
 * Shows the full terms in a dialog that only the accept button answers: the cross, the keyboard
 * and a click on the mask are all turned off. The caller decides when it is visible and is told of
 * the acceptance through onAccept; nothing is stored here.
 */
import { Button, Modal } from "antd"
import { useRef } from "react"
import { useTranslation } from "react-i18next"
import { LegalPage } from "./LegalPage.tsx"
import { TERMS_VERSION } from "./termsVersion.ts"

/** Stands before everything else until the user accepts. */
export function TermsReconsentModal({ visible, onAccept }: { visible: boolean; onAccept(): void }) {
  const { t } = useTranslation()
  const text = useRef<HTMLDivElement>(null)
  // Hidden, it renders nothing at all, so the long text is not built until the terms are asked
  // for.
  if (!visible) return null
  return (
    <Modal
      open
      title={t("settings.legal.reconsent.title")}
      width="min(92vw, 760px)"
      zIndex={10_000}
      centered
      closable={false}
      keyboard={false}
      mask={{ closable: false }}
      data-testid="modal-cgu-reconsent"
      afterOpenChange={() => text.current?.focus()}
      footer={
        <Button type="primary" data-testid="cgu-accept-button" onClick={onAccept}>
          {t("settings.legal.reconsent.accept")}
        </Button>
      }
    >
      <p>{t("settings.legal.reconsent.description", { version: TERMS_VERSION })}</p>
      {/* Takes the focus, so that the keyboard scrolls it. */}
      <div
        ref={text}
        className="terms-reconsent-text"
        tabIndex={0}
        role="region"
        aria-label={t("settings.legal.pageTitle")}
      >
        <LegalPage />
      </div>
    </Modal>
  )
}
