import clsx from "clsx"
import { useEffect, useLayoutEffect, useRef, useState } from "react"
import { flushSync } from "react-dom"
import { EscapeLayer } from "./overlays/EscapeLayer.tsx"
import { overlayMark, useFocusReturn } from "./overlays/useFocusReturn.ts"

export interface MenuItem {
  /** Its label, unique in the menu. */
  l: string
  testid?: string
  faire: () => void
}

export interface MenuButtonProps {
  libelle: string
  testid?: string
  primaire?: boolean
  /** A false value stands for an item that is not offered. */
  items: (MenuItem | false | null | undefined | "" | 0)[]
}

export function MenuButton({ libelle, testid, primaire = false, items }: MenuButtonProps) {
  const menu = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(false)
  const close = () => setOpen(false)

  useEffect(() => {
    if (!isOpen) return
    const pressed = ({ target }: MouseEvent) => {
      if (!menu.current?.contains(target as Node)) setOpen(false)
    }
    // Captured: what is pressed may keep the press to itself.
    document.addEventListener("mousedown", pressed, true)
    return () => document.removeEventListener("mousedown", pressed, true)
  }, [isOpen])

  return (
    // A menu in a table row leaves the row as it is.
    <div className="menu" ref={menu} onClick={(event) => event.stopPropagation()}>
      <button
        type="button"
        className={clsx("btn sm", primaire && "primary")}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        data-testid={testid}
        onClick={() => setOpen(!isOpen)}
      >
        {libelle}
      </button>
      {isOpen && (
        <EscapeLayer onEscape={close}>
          <MenuList
            items={items.filter((item) => !!item)}
            choose={(item) => {
              // Closed first, so that what the action opens gives the focus back to the menu's button.
              flushSync(close)
              item.faire()
            }}
          />
        </EscapeLayer>
      )}
    </div>
  )
}

function MenuList({ items, choose }: { items: MenuItem[]; choose: (item: MenuItem) => void }) {
  const list = useRef<HTMLDivElement>(null)
  useFocusReturn(list)
  useLayoutEffect(() => {
    // Above everything, whatever clips the place where the menu stands.
    list.current?.showPopover?.()
    list.current?.querySelector("button")?.focus()
  }, [])
  return (
    <div ref={list} {...overlayMark} role="menu" className="menu-l" popover="manual">
      {items.map((item) => (
        <button
          key={item.l}
          type="button"
          role="menuitem"
          data-testid={item.testid}
          onClick={() => choose(item)}
        >
          {item.l}
        </button>
      ))}
    </div>
  )
}
