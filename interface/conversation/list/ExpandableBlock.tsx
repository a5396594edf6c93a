/*
 * Cuts its children at a maximum height and offers a button to unfold them, but only when they are
 * higher than that. An observer keeps the content's full height in state, and comparing it with
 * the limit decides on both the fade and the button, so content that grows later gains them by
 * itself.
 */
import clsx from "clsx"
import { ChevronDown, ChevronUp } from "lucide-react"
import { useEffect, useRef, useState, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import "./expandableBlock.css"

interface ExpandableBlockProps {
  /** Pixels. */
  maxHeight?: number
  defaultCollapsed?: boolean
  className?: string
  contentClassName?: string
  /** Fades the content itself out, in place of covering it with the colour of the page. */
  useMask?: boolean
  allowHorizontalScroll?: boolean
  children: ReactNode
}

/** A content cut at some height until the user wants it all. */
export function ExpandableBlock({
  maxHeight = 240,
  defaultCollapsed = true,
  className,
  contentClassName,
  useMask = false,
  allowHorizontalScroll = false,
  children,
}: ExpandableBlockProps) {
  const { t } = useTranslation()
  const content = useRef<HTMLDivElement>(null)
  // Zero until the first measurement, so the first render shows neither fade nor button.
  const [height, setHeight] = useState(0)
  const [isCollapsed, setCollapsed] = useState(defaultCollapsed)
  // The inner element is watched because the limit is set on the outer one: its `scrollHeight` is
  // the full height even while collapsed.
  useEffect(() => {
    const observer = new ResizeObserver(() => setHeight(content.current!.scrollHeight))
    observer.observe(content.current!)
    return () => observer.disconnect()
  }, [])

  // Content of exactly 240 pixels fits the default limit; 241 overflows.
  const overflows = height > maxHeight
  // Once unfolded, the measured height is the limit. A height of 0 sets none, as it would hide
  // everything.
  return (
    <div className={className}>
      <div
        className={clsx("expandable", isCollapsed && overflows && (useMask ? "masked" : "covered"))}
        style={{
          maxHeight: isCollapsed ? maxHeight : height || undefined,
          overflowX: allowHorizontalScroll ? "auto" : isCollapsed ? "hidden" : "visible",
        }}
      >
        <div ref={content} className={contentClassName}>
          {children}
        </div>
      </div>
      {overflows && (
        <button
          type="button"
          className="expandable-toggle"
          aria-expanded={!isCollapsed}
          onClick={() => setCollapsed(!isCollapsed)}
        >
          {isCollapsed ? t("common.expandMore") : t("common.collapse")}
          {isCollapsed ? <ChevronDown size={14} aria-hidden /> : <ChevronUp size={14} aria-hidden />}
        </button>
      )}
    </div>
  )
}
