/*
 * Draws a small ring whose arc and colour show how full the model's context is, with the same
 * figures as text and as the accessible label.
 */
import { useTranslation } from "react-i18next"
import { compactTokenCount } from "./compactTokenCount.ts"
import "./usage.css"

const DEFAULT_CONTEXT_LIMIT = 1_048_576
const STROKE = 2.5

interface ContextUsageRingProps {
  tokenUsage?: { totalTokens: number }
  contextLimit?: number
  className?: string
  /** Pixels. */
  size?: number
}

/** How much of what the model can hold the last turn took. */
export function ContextUsageRing({
  tokenUsage,
  contextLimit = DEFAULT_CONTEXT_LIMIT,
  className,
  size = 24,
}: ContextUsageRingProps) {
  const { t } = useTranslation()
  // Without usage nothing is drawn, while zero tokens still give a ring at 0.0%. The hook stays
  // above this return, as React needs the same hooks at each render.
  if (!tokenUsage) return null
  const { totalTokens } = tokenUsage
  // Not capped here: the text may go past 100%, while the arc below stops at 100.
  const percentage = (totalTokens / contextLimit) * 100
  const used = `${percentage.toFixed(1)}% · ${compactTokenCount(totalTokens)} / ${compactTokenCount(contextLimit, true)}`
  const text = `${used} ${t("conversation.contextUsage.contextUsed")}`
  // Half of the stroke falls outside the radius: at size 24, 10.75 + 1.25 gives exactly 12, so
  // nothing is clipped.
  const circle = { cx: size / 2, cy: size / 2, r: (size - STROKE) / 2, strokeWidth: STROKE }
  return (
    <span className={["context-ring", className].filter(Boolean).join(" ")} role="img" aria-label={text}>
      <svg width={size} height={size} aria-hidden>
        <circle {...circle} />
        <circle
          {...circle}
          className={percentage > 90 ? "danger" : percentage > 70 ? "warning" : "used"}
          pathLength={100}
          strokeDasharray={`${Math.min(percentage, 100)} 100`}
        />
      </svg>
      <span>{text}</span>
    </span>
  )
}
