/*
 * Renders one labelled identity field, as a text area when `lignes` is set and as a single-line
 * input otherwise. `nom` provides the label, the id and `data-champ`, so a page should hold each
 * name once.
 */
import { Input } from "antd"
import { IDENTITY_FIELD_LABELS, type IdentityFieldName } from "./identityLabels.ts"
import "./identityForm.css"

interface IdentityFieldProps {
  nom: IdentityFieldName
  valeur: string | null | undefined
  onChange(text: string): void
  desactive?: boolean
  /** A line of help under the field. */
  aide?: string
  /** Makes it a text area of so many lines. */
  lignes?: number
  type?: string
  placeholder?: string
  /** Spans the width of the form. */
  large?: boolean
  autoFocus?: boolean
}

export function IdentityField({
  nom,
  valeur,
  onChange,
  desactive,
  aide,
  lignes,
  type = "text",
  large,
  ...input
}: IdentityFieldProps) {
  const id = `fid-${nom}`
  // Serves both controls; `placeholder` and `autoFocus` arrive through `input`, while `type` goes
  // to the single-line one alone. A null value becomes "" to keep the control controlled.
  const common = {
    ...input,
    id,
    "data-champ": nom,
    "aria-describedby": aide && `${id}-aide`,
    disabled: desactive,
    value: valeur ?? "",
    onChange: (event: { target: { value: string } }) => onChange(event.target.value),
  }
  return (
    <div className={large ? "identity-field identity-field-wide" : "identity-field"}>
      <label htmlFor={id}>{IDENTITY_FIELD_LABELS[nom]}</label>
      {lignes ? <Input.TextArea {...common} rows={lignes} /> : <Input {...common} type={type} />}
      {aide && <small id={`${id}-aide`}>{aide}</small>}
    </div>
  )
}
