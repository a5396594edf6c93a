import {
  useEffect,
  useState,
  type ComponentProps,
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
} from "react"
import "./messageField.css"

interface MessageFieldProps extends Omit<
  ComponentProps<"textarea">,
  "ref" | "value" | "onChange" | "onSubmit"
> {
  ref: RefObject<HTMLTextAreaElement | null>
  value: string
  onChange(text: string): void
  /** It grows with its text between these. */
  minRows: number
  maxRows: number
  /** The same text with colours, drawn in place of the field's own. */
  coloured?: ReactNode
  /** Answers whether it took the key. No key of an unfinished composition comes here. */
  onKey?(event: KeyboardEvent<HTMLTextAreaElement>): boolean
  /** Enter; with Shift it begins a line. */
  onSubmit(): void
}

/** Where a message is written. */
export function MessageField({
  ref,
  value,
  onChange,
  minRows,
  maxRows,
  coloured,
  onKey,
  onSubmit,
  ...field
}: MessageFieldProps) {
  // An accent or a character in the making is drawn by the field alone.
  const [isComposing, setComposing] = useState(false)
  const isColoured = coloured !== undefined && !isComposing
  // Whoever comes back to a message goes on where it ends.
  useEffect(() => {
    const { length } = ref.current!.value
    ref.current!.setSelectionRange(length, length)
  }, [ref])
  return (
    <div
      className="message-field"
      data-coloured={isColoured || undefined}
      style={{ "--min-rows": minRows, "--max-rows": maxRows } as CSSProperties}
    >
      <div className="message-field-sheet">
        {/* Gives the field its height. The last character stands for an empty last line. */}
        <div aria-hidden className="message-field-copy">
          {isColoured ? coloured : value}
          {"\u200b"}
        </div>
        <textarea
          ref={ref}
          rows={1}
          spellCheck={false}
          {...field}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          onCompositionStart={() => setComposing(true)}
          onCompositionEnd={() => setComposing(false)}
          onKeyDown={(event) => {
            // Some browsers end the composition before they tell of the key that ended it.
            if (event.nativeEvent.isComposing || event.keyCode === 229) return
            if (onKey?.(event)) event.preventDefault()
            else if (event.key === "Enter" && !event.shiftKey) {
              event.preventDefault()
              onSubmit()
            }
          }}
        />
      </div>
    </div>
  )
}
