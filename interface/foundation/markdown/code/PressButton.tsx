import type { ComponentProps, MouseEvent } from "react"

interface PressButtonProps extends Omit<ComponentProps<"button">, "onClick" | "onMouseDown"> {
  onPress: () => void
}

/** Acts when the main button goes down: while an answer is written, its blocks may have moved before it comes up. */
export function PressButton({ onPress, ...attributes }: PressButtonProps) {
  const press = (event: MouseEvent) => {
    if (event.button !== 0) return
    event.preventDefault()
    onPress()
  }
  const pressKey = (event: MouseEvent) => {
    if (event.detail === 0) onPress()
  }
  return <button type="button" {...attributes} onMouseDown={press} onClick={pressKey} />
}
