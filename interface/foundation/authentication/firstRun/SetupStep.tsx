/*
 * Gives the setup steps a common frame with a progress line, a heading, the content and the
 * buttons.
 */
import type { ReactNode } from "react"

/**
 * The order is that of the steps and the length is their total. Steps count from 1, so step 2
 * reads entry 1, "Espace de travail".
 */
export const SETUP_STEPS = ["Bienvenue", "Espace de travail", "Acceptation", "Vous et votre cabinet"]

export interface SetupStepNavigation {
  /** From 1. */
  etape: number
  total: number
  onRetour(): void
  onSuite(): void
}

interface SetupStepProps extends Pick<SetupStepNavigation, "etape" | "total"> {
  titre: ReactNode
  children: ReactNode
  /** The buttons, the way back first. */
  actions: ReactNode
  testid?: string
}

export function SetupStep({ etape, total, titre, children, actions, testid }: SetupStepProps) {
  return (
    <section className="first-run-step" data-testid={testid}>
      <p className="first-run-overline">
        Étape {etape} / {total} — {SETUP_STEPS[etape - 1]}
      </p>
      <h1>{titre}</h1>
      {children}
      <div className="first-run-actions">{actions}</div>
    </section>
  )
}
