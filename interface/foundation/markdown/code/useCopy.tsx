import { message } from "antd"
import { useEffect, useState, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { copyText } from "../../clipboard/copyText.ts"

interface Outcome {
  isCopied: boolean
}

/** Copies a text, then says so in a short message; `notice` is drawn once, anywhere. */
export function useCopy(): { copy: (text: string) => void; notice: ReactNode } {
  const [outcome, setOutcome] = useState<Outcome>()
  const copy = (text: string) =>
    void copyText(text).then(
      () => setOutcome({ isCopied: true }),
      () => setOutcome({ isCopied: false }),
    )
  return { copy, notice: outcome && <CopyNotice outcome={outcome} /> }
}

/** Apart, so that the many blocks of a text don't each prepare for messages that never come. */
function CopyNotice({ outcome }: { outcome: Outcome }) {
  const { t } = useTranslation()
  const [messages, holder] = message.useMessage()
  useEffect(() => {
    if (outcome.isCopied) void messages.success(t("common.copySuccess"))
    else void messages.error(t("common.copyFailed"))
  }, [outcome, messages, t])
  return holder
}
