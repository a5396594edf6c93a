/*
 * Draws a menu from a plain description of its rows and reports what the pointer does. The choice
 * lives with whoever supplies the menu, so the keys handled in the field and the mouse move the
 * same index.
 */
import { useEffect, useRef } from "react"
import "./commandMenu.css"

export interface CommandMenu {
  title: string
  hint: string
  items: readonly { key: string; label: string; description: string }[]
  /**
   * An index into items; the row that has it is marked as selected and kept in view.
   */
  activeIndex: number
  setActiveIndex(index: number): void
  select(index: number): void
}

/** A menu over the box; the keyboard goes through it while the caret stays in the text. */
export function CommandMenuPanel({ menu }: { menu: CommandMenu }) {
  const { title, hint, items, activeIndex, setActiveIndex, select } = menu
  const active = useRef<HTMLDivElement>(null)
  // Follows the length too, since typing can shorten the list and shift the active row without
  // changing its index.
  useEffect(() => void active.current?.scrollIntoView({ block: "nearest" }), [activeIndex, items.length])
  return (
    <div className="command-menu">
      <header>
        <strong>{title}</strong>
        <span>{hint}</span>
      </header>
      <div role="listbox" aria-label={title}>
        {items.map(({ key, label, description }, index) => (
          <div
            key={key}
            ref={index === activeIndex ? active : undefined}
            role="option"
            aria-selected={index === activeIndex}
            onMouseMove={() => setActiveIndex(index)}
            // The field keeps the focus.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => select(index)}
          >
            <strong>{label}</strong>
            <span>{description}</span>
          </div>
        ))}
      </div>
    </div>
  )
}
