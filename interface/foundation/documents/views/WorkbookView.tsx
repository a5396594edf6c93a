/*
 * Shows one sheet of a workbook at a time, with a row of tabs when there are several. The tabs set
 * the index `active`, which picks the sheet and also serves as the key of its table, so a change
 * of tab mounts a new one.
 */
import clsx from "clsx"
import { useState } from "react"
import type { Sheet } from "../reading/sheet.ts"
import { PreviewMessage } from "./PreviewMessage.tsx"
import { SheetTable } from "./SheetTable.tsx"

export function WorkbookView({ sheets }: { sheets: Sheet[] }) {
  const [active, setActive] = useState(0)
  // With no sheets, index 0 gives undefined, which leads to the message for an empty workbook.
  const sheet = sheets[active]
  if (!sheet) return <PreviewMessage>Classeur vide.</PreviewMessage>
  return (
    <div className="bfp-excel">
      {/* A sheet is read from its beginning, however far the one before was scrolled. */}
      <SheetTable key={active} {...sheet} />
      {sheets.length > 1 && (
        <div className="bfp-tabs" role="tablist" aria-label="Feuilles du classeur">
          {sheets.map(({ name }, index) => (
            <button
              key={index}
              type="button"
              role="tab"
              aria-selected={index === active}
              className={clsx("bfp-tab", index === active && "bfp-tab-on")}
              onClick={() => setActive(index)}
            >
              {name}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
