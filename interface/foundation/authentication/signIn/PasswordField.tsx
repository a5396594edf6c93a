/*
 * Wraps the text field with an eye button that reveals the password. Whether it is shown is the
 * parent's state, which lets one button govern two fields.
 */
import { Eye, EyeOff } from "lucide-react"
import { useTranslation } from "react-i18next"
import { TextField, type TextFieldProps } from "./TextField.tsx"

interface PasswordFieldProps extends TextFieldProps {
  /**
   * True switches the input to plain text.
   */
  shown: boolean
  /** Without it the field follows another one's choice. */
  onShow?(shown: boolean): void
}

/**
 * The remaining properties go to the text field first, so the type and suffix set here prevail.
 */
export function PasswordField({ shown, onShow, ...field }: PasswordFieldProps) {
  const { t } = useTranslation()
  const Icon = shown ? EyeOff : Eye
  // Names what a click will do, not the present state.
  const action = t(shown ? "login.hidePassword" : "login.showPassword")
  return (
    <TextField
      {...field}
      type={shown ? "text" : "password"}
      suffix={
        onShow && (
          <button
            type="button"
            className="sign-in-eye"
            aria-label={action}
            title={action}
            onClick={() => onShow(!shown)}
          >
            <Icon aria-hidden size={18} strokeWidth={1.75} />
          </button>
        )
      }
    />
  )
}
