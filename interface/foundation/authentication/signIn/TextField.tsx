/*
 * Draws one labelled input, with the page's message under it when that message names this field.
 * The page owns the value and the message; what is typed goes back to it through onText.
 */
import { Input, type InputProps, type InputRef } from "antd"
import { useId, type Ref } from "react"
import type { PageMessage } from "./pageMessage.ts"

export interface TextFieldProps extends Omit<InputProps, "id" | "status" | "onChange"> {
  name: string
  label: string
  value: string
  onText(text: string): void
  /** The page's message, shown here when it is about this field. */
  message: PageMessage | null
  ref?: Ref<InputRef>
}

export function TextField({ label, onText, message, ...input }: TextFieldProps) {
  const id = useId()
  // For the field named "email", a message at "email" shows here; one at "password", or without a
  // place, leaves the field plain.
  const error = message?.at === input.name ? message.text : undefined
  return (
    <div className="sign-in-field">
      <label htmlFor={id}>{label}</label>
      <Input
        {...input}
        id={id}
        status={error && "error"}
        aria-invalid={error !== undefined}
        aria-describedby={error && `${id}-error`}
        onChange={(event) => onText(event.target.value)}
      />
      {error && (
        <p id={`${id}-error`} className="sign-in-field-error" role="alert">
          {error}
        </p>
      )}
    </div>
  )
}
