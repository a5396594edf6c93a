/*
 * Lists the messages that wait and lets the user drag them into another order, edit one, remove
 * one or clear them. The panel holds neither the order nor the lock: a drag takes the lock at its
 * start, gives it back at its end, and reports two ids for the owner to act on. The new order
 * shows once the owner passes changed items. The other gestures go straight down to the rows.
 */
import { DndContext, PointerSensor, useSensor, useSensors, type DragEndEvent } from "@dnd-kit/core"
import { restrictToParentElement, restrictToVerticalAxis } from "@dnd-kit/modifiers"
import { SortableContext, useSortable, verticalListSortingStrategy } from "@dnd-kit/sortable"
import { CSS } from "@dnd-kit/utilities"
import { Dropdown } from "antd"
import { CornerDownRight, Ellipsis, GripVertical, X } from "lucide-react"
import { useTranslation } from "react-i18next"
import type { QueuedCommand } from "../queue/queuedCommands.ts"
import "./queuedCommands.css"

interface QueuedCommandsPanelProps {
  items: readonly QueuedCommand[]
  /**
   * Held by the owner; a drag that starts while it is already set does not ask for it again.
   */
  interactionLocked: boolean
  onInteractionLock(): void
  onInteractionUnlock(): void
  onEdit(command: QueuedCommand): void
  /**
   * The row that was dragged, then the row it was dropped on; ids, not indexes.
   */
  onReorder(activeCommandId: string, overCommandId: string): void
  onRemove(commandId: string): void
  onClear(): void
}

/** The messages that wait for the agent, the next one first; nothing when there are none. */
export function QueuedCommandsPanel({
  items,
  interactionLocked,
  onInteractionLock,
  onInteractionUnlock,
  onReorder,
  ...gestures
}: QueuedCommandsPanelProps) {
  const { t } = useTranslation()
  // The pointer must travel 8 pixels before a drag begins, so a plain press on the handle neither
  // moves a row nor takes the lock.
  const sensors = useSensors(useSensor(PointerSensor, { activationConstraint: { distance: 8 } }))
  // This return must stay below the hooks: the queue fills and empties while the panel is mounted,
  // and React needs the same hooks on each render.
  if (items.length === 0) return null

  // Shared by a drop and a cancelled drag, so that the lock is given back either way; the focus
  // leaves whatever element held it.
  const release = () => {
    onInteractionUnlock()
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  }
  // There is no target when the row is let go over nothing, and the target is the row itself when
  // it returns to its place; neither reorders. Dropping « a » on « c » calls onReorder("a", "c").
  // The ids go through String because dnd-kit also allows numbers.
  const drop = ({ active, over }: DragEndEvent) => {
    release()
    if (over && over.id !== active.id) onReorder(String(active.id), String(over.id))
  }
  return (
    <DndContext
      sensors={sensors}
      modifiers={[restrictToVerticalAxis, restrictToParentElement]}
      onDragStart={() => interactionLocked || onInteractionLock()}
      onDragEnd={drop}
      onDragCancel={release}
    >
      <SortableContext items={items.map(({ id }) => id)} strategy={verticalListSortingStrategy}>
        <ul
          className="queued-commands"
          aria-label={t("conversation.commandQueue.title")}
          data-command-queue-list="true"
        >
          {items.map((command) => (
            <QueuedRow key={command.id} command={command} {...gestures} />
          ))}
        </ul>
      </SortableContext>
    </DndContext>
  )
}

type RowGestures = Pick<QueuedCommandsPanelProps, "onEdit" | "onRemove" | "onClear">

function QueuedRow({ command, onEdit, onRemove, onClear }: RowGestures & { command: QueuedCommand }) {
  const { t } = useTranslation()
  const { id, input, files } = command
  // The whole row moves, but the listeners go on the handle alone, so pressing the text or the
  // other buttons starts no drag.
  const { setNodeRef, setActivatorNodeRef, listeners, transform, transition, isDragging } = useSortable({
    id,
  })
  // One line for display: a text of « fix », two line breaks and « this » shows as « fix this ».
  // Editing gets the command itself, with its line breaks.
  const preview = input.replace(/\s+/g, " ").trim()
  return (
    <li
      ref={setNodeRef}
      aria-label={preview}
      data-command-id={id}
      data-sortable="enabled"
      data-dragged={isDragging || undefined}
      style={{ transform: CSS.Translate.toString(transform), transition }}
    >
      <button
        ref={setActivatorNodeRef}
        type="button"
        className="queued-handle"
        aria-label={t("conversation.commandQueue.reorder")}
        {...listeners}
      >
        <GripVertical aria-hidden size={14} strokeWidth={2} />
      </button>
      <CornerDownRight aria-hidden size={14} strokeWidth={1.75} />
      <span className="queued-preview" title={preview}>
        {preview}
      </span>
      {files.length > 0 && (
        <small>
          {files.length === 1 ? "1 fichier" : t("conversation.commandQueue.files", { count: files.length })}
        </small>
      )}
      <button
        type="button"
        className="queued-remove"
        aria-label={t("conversation.commandQueue.remove")}
        title={t("conversation.commandQueue.remove")}
        onClick={() => onRemove(id)}
      >
        <X aria-hidden size={15} strokeWidth={2} />
      </button>
      <Dropdown
        trigger={["click"]}
        placement="topRight"
        menu={{
          items: [
            { key: "edit", label: t("conversation.commandQueue.edit"), onClick: () => onEdit(command) },
            { key: "clear", label: t("conversation.commandQueue.clear"), onClick: onClear },
          ],
        }}
      >
        <button type="button" aria-label={t("conversation.commandQueue.moreActions")}>
          <Ellipsis aria-hidden size={16} strokeWidth={2} />
        </button>
      </Dropdown>
    </li>
  )
}
