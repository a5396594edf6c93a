/*
 * Walks a user through numbered setup steps and shows one of them at a time. The chosen folder and
 * the acceptance of the terms are held here rather than in the steps, so they survive going back
 * and forth although each step unmounts. The steps share the same navigation; on the last one,
 * moving on runs finish instead of raising the counter.
 */
import { useState } from "react"
import { useNavigate } from "react-router"
import { setWorkingFolders } from "../conversations/workingFolders.ts"
import { useAuth } from "./AuthProvider.tsx"
import { SetupIdentityStep } from "./firstRun/SetupIdentityStep.tsx"
import { markSetupCompleted } from "./firstRun/setupMark.ts"
import { SETUP_STEPS } from "./firstRun/SetupStep.tsx"
import { TermsStep } from "./firstRun/TermsStep.tsx"
import { WelcomeStep } from "./firstRun/WelcomeStep.tsx"
import { WorkingFolderStep } from "./firstRun/WorkingFolderStep.tsx"
import { acceptTerms } from "./terms/termsConsent.ts"
import "./firstRun/firstRun.css"

/** Shown to each user the first time on a computer. Only the terms have to be answered. */
export default function SetupWizard() {
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const [etape, setEtape] = useState(1)
  const [dossier, setDossier] = useState("")
  const [accepte, setAccepte] = useState(false)

  function finish() {
    markSetupCompleted(userId)
    acceptTerms(userId)
    // Without a chosen folder, setWorkingFolders is not called at all.
    if (dossier) setWorkingFolders([dossier])
    void navigate("/projets")
  }

  const total = SETUP_STEPS.length
  const navigation = {
    etape,
    total,
    onRetour: () => setEtape(etape - 1),
    // With four titles in SETUP_STEPS, steps 1 to 3 add one and step 4 finishes, so the titles
    // must stay in number with the steps rendered below.
    onSuite: () => (etape === total ? finish() : setEtape(etape + 1)),
  }
  return (
    <div className="first-run">
      <div className="first-run-card">
        <div className="first-run-progress" aria-hidden>
          {SETUP_STEPS.map((titre, index) => (
            <span key={titre} className={index < etape ? "first-run-reached" : undefined} />
          ))}
        </div>
        {etape === 1 && <WelcomeStep {...navigation} />}
        {etape === 2 && <WorkingFolderStep {...navigation} dossier={dossier} onDossier={setDossier} />}
        {etape === 3 && <TermsStep {...navigation} accepte={accepte} onAccepte={setAccepte} />}
        {etape === 4 && <SetupIdentityStep {...navigation} />}
      </div>
    </div>
  )
}
