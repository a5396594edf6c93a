/*
 * Draws the line that tells what the agent is busy with and how long it has taken. A thought's
 * subject leads, or a general word stands in for it, and the elapsed time has its own component,
 * so its tick leaves the rest undrawn.
 */
import { LoaderCircle } from "lucide-react"
import { useEffect, useState } from "react"
import { useTranslation } from "react-i18next"
import type { StatusLine } from "../stream/statusLine.ts"

interface ProcessingBarProps {
  thought: StatusLine | undefined
  running: boolean
  /** When the turn began, in milliseconds. */
  since: number | undefined
}

/** What the agent is doing, and for how long. */
export function ProcessingBar({ thought, running, since }: ProcessingBarProps) {
  const { t } = useTranslation()
  const { subject, description } = thought ?? {}
  // A turn that has ended still shows the subject it left, without the spinner or the time.
  if (!running && !subject) return null
  return (
    <div className="processing-bar">
      {running && <LoaderCircle aria-hidden size={15} strokeWidth={2} className="frame-turning" />}
      <strong role="status">{subject || t("conversation.chat.processing")}</strong>
      {description && description !== subject && <span title={description}>{description}</span>}
      {running && since !== undefined && <ElapsedTime key={since} since={since} />}
    </div>
  )
}

function ElapsedTime({ since }: { since: number }) {
  const { t } = useTranslation()
  const [seconds, setSeconds] = useState(() => secondsSince(since))
  useEffect(() => {
    // Each tick reads the clock again instead of adding one, so a late timer loses no seconds.
    const timer = setInterval(() => setSeconds(secondsSince(since)), 1_000)
    return () => clearInterval(timer)
  }, [since])
  const units = { minute: t("common.unit.minute_short"), second: t("common.unit.second_short") }
  return <time>({elapsedTime(seconds, units)})</time>
}

function secondsSince(time: number): number {
  // A start ahead of this clock counts as zero, not as a negative time.
  return Math.max(0, Math.floor((Date.now() - time) / 1_000))
}

/** « 59s », « 1min 0s ». */
export function elapsedTime(seconds: number, units: { minute: string; second: string }): string {
  const rest = `${seconds % 60}${units.second}`
  // Minutes are not carried into hours: 125 gives « 2min 5s » and 3600 gives « 60min 0s ».
  return seconds < 60 ? rest : `${Math.floor(seconds / 60)}${units.minute} ${rest}`
}
