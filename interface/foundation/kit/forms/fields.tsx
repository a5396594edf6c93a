/*
 * Offers text, number, date and choice fields that share one shape: a `FieldLabel` around a native
 * control, on which the binding `lien` is spread. They hold no state of their own, so value and
 * changes pass through that binding.
 */
import { FieldLabel } from "./FieldLabel.tsx"
import type { FieldBinding } from "./useFieldState.ts"

interface FieldProps {
  label: string
  lien: FieldBinding
  testid?: string
}

interface TextFieldProps extends FieldProps {
  large?: boolean
  placeholder?: string
  /** Several lines. */
  zone?: boolean
}

export function TextField({ label, lien, large, placeholder, testid, zone = false }: TextFieldProps) {
  // The binding comes first here, so the props after it win; the other fields spread it last.
  const field = { ...lien, placeholder, className: "fld", "data-testid": testid }
  return (
    <FieldLabel label={label} large={large}>
      {zone ? <textarea rows={3} {...field} /> : <input type="text" {...field} />}
    </FieldLabel>
  )
}

/** A free text, read by `parseNumber` or `parsePercent`: « 1 234,56 € » is a number too. */
export function NumberField({ label, lien, placeholder, testid }: FieldProps & { placeholder?: string }) {
  // A number input would report "1 234,56 €" as empty, so this stays a text input with a decimal
  // keypad.
  return (
    <FieldLabel label={label}>
      <input
        type="text"
        inputMode="decimal"
        autoComplete="off"
        className="fld num"
        placeholder={placeholder}
        data-testid={testid}
        {...lien}
      />
    </FieldLabel>
  )
}

export function DateField({ label, lien, testid }: FieldProps) {
  // The browser takes an ISO date such as "2025-03-26" and shows other text as blank.
  return (
    <FieldLabel label={label}>
      <input type="date" className="fld" data-testid={testid} {...lien} />
    </FieldLabel>
  )
}

interface SelectFieldProps extends FieldProps {
  /** Value and label of each choice. */
  options: readonly (readonly [value: string, label: string])[]
  large?: boolean
}

export function SelectField({ label, lien, options, large, testid }: SelectFieldProps) {
  // Values serve as React keys, so they must differ within one list.
  return (
    <FieldLabel label={label} large={large}>
      <select className="fld" data-testid={testid} {...lien}>
        {options.map(([value, text]) => (
          <option key={value} value={value}>
            {text}
          </option>
        ))}
      </select>
    </FieldLabel>
  )
}
