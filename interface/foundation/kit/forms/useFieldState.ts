import { useState, type Dispatch, type SetStateAction } from "react"

/** Ties one field to the form's texts; spread onto an input, a text area or a select. */
export interface FieldBinding {
  value: string
  onChange: (event: { target: { value: string } }) => void
}

export interface FieldState<Name extends string> {
  /** What the fields hold, as texts, until the form sends it. */
  e: Record<Name, string>
  setE: Dispatch<SetStateAction<Record<Name, string>>>
  lien: (name: Name) => FieldBinding
  /**
   * Whether a field no longer holds its first text. A rate is sent only then: its field shows three decimals where two are
   * read back, so that sending it untouched would change it.
   */
  estModifie: (name: Name) => boolean
}

function asTexts<Name extends string>(values: Record<Name, unknown>): Record<Name, string> {
  const texts = Object.entries(values).map(([name, value]) => [name, value == null ? "" : String(value)])
  return Object.fromEntries(texts) as Record<Name, string>
}

export function useFieldState<Name extends string>(initial: Record<Name, unknown>): FieldState<Name> {
  const [first] = useState(() => asTexts(initial))
  const [e, setE] = useState(first)
  return {
    e,
    setE,
    lien: (name) => ({
      value: e[name] ?? "",
      onChange: ({ target: { value } }) => setE((before) => ({ ...before, [name]: value })),
    }),
    estModifie: (name) => e[name] !== first[name],
  }
}
