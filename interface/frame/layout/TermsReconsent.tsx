/*
 * Shows a consent modal when the terms hook asks for it, and loads the modal's code only then.
 */
import { lazy } from "react"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"
import { useTermsReconsent } from "#interface/foundation/authentication/terms/termsConsent.ts"
import { LatePart } from "../routes/KitZone.tsx"

/**
 * `lazy` expects a module with a default export, so the named component is handed over as one.
 */
const TermsReconsentModal = lazy(() =>
  import("#interface/foundation/authentication/terms/TermsReconsentModal.tsx").then((module) => ({
    default: module.TermsReconsentModal,
  })),
)

/** Asks for the user's consent again when the terms changed. */
export function TermsReconsent() {
  const { showCguReconsent, acceptCgu } = useTermsReconsent(true, useAuth().user?.id)
  return (
    showCguReconsent && (
      <LatePart>
        <TermsReconsentModal visible onAccept={acceptCgu} />
      </LatePart>
    )
  )
}
