import { ArrowUp, Square } from "lucide-react"
import { useTranslation } from "react-i18next"
import { RoundButton } from "./RoundButton.tsx"

interface SendButtonProps {
  /** There is an answer to stop, and nothing to send. */
  stops: boolean
  disabled: boolean
  onSend(): void
  onStop(): void
}

/** One button, whose gesture is always the one that makes sense. It leaves the caret in the text. */
export function SendButton({ stops, disabled, onSend, onStop }: SendButtonProps) {
  const { t } = useTranslation()
  const keepFocus = (event: { preventDefault(): void }) => event.preventDefault()
  if (!stops)
    return (
      <RoundButton
        full
        label={t("common.send")}
        Icon={ArrowUp}
        disabled={disabled}
        onMouseDown={keepFocus}
        onClick={onSend}
      />
    )
  return (
    <RoundButton
      full
      label="Arrêter"
      Icon={Square}
      onMouseDown={keepFocus}
      // The second half of a double click on « Envoyer » falls here.
      onClick={({ detail }) => detail < 2 && onStop()}
    />
  )
}
