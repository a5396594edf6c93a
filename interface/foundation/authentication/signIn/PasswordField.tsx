import { EyeInvisibleOutlined, EyeOutlined } from "@ant-design/icons"
import { useTranslation } from "react-i18next"
import { TextField, type TextFieldProps } from "./TextField.tsx"

interface PasswordFieldProps extends TextFieldProps {
  shown: boolean
  /** Without it the field follows another one's choice. */
  onShow?(shown: boolean): void
}

export function PasswordField({ shown, onShow, ...field }: PasswordFieldProps) {
  const { t } = useTranslation()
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
            {shown ? <EyeInvisibleOutlined /> : <EyeOutlined />}
          </button>
        )
      }
    />
  )
}
