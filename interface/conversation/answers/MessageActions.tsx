import { message } from "antd"
import { Copy } from "lucide-react"
import { useEffect, useState } from "react"
import { useTranslation } from "react-i18next"
import { copyText } from "#interface/foundation/clipboard/copyText.ts"
import { messageTimeLabel } from "./messageTimeLabel.ts"

const NOTICE_SECONDS = 2

interface Outcome {
  isCopied: boolean
}

/** Copies a message with the files it names, and says when it was written; shown to whoever looks for it. */
export function MessageActions({
  text,
  files,
  createdAt,
}: {
  text: string
  files: readonly string[]
  createdAt: number | undefined
}) {
  const { t } = useTranslation()
  const [outcome, setOutcome] = useState<Outcome>()
  const named = files.length > 0 ? `Files:\n${files.map((path) => `- ${path}`).join("\n")}\n\n` : ""
  const copy = () =>
    void copyText(named + text).then(
      () => setOutcome({ isCopied: true }),
      () => setOutcome({ isCopied: false }),
    )
  const label = t("common.copy")
  return (
    <div className="message-actions">
      <button type="button" title={label} aria-label={label} onClick={copy}>
        <Copy size={14} aria-hidden />
      </button>
      <time>{messageTimeLabel(createdAt)}</time>
      {outcome && <CopyNotice outcome={outcome} />}
    </div>
  )
}

/** Apart, so that the many messages of a list don't each prepare for notices that never come. */
function CopyNotice({ outcome }: { outcome: Outcome }) {
  const { t } = useTranslation()
  const [notices, holder] = message.useMessage()
  useEffect(() => {
    if (outcome.isCopied) void notices.success(t("messages.copySuccess"), NOTICE_SECONDS)
    else void notices.error(t("common.copyFailed"))
  }, [outcome, notices, t])
  return holder
}
