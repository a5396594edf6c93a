/*
 * Shows the pinned conversations as a vertical sortable list and stores the order that a drag
 * leaves behind. Starting a drag remembers the conversation, which draws a small card under the
 * pointer while its row stays in the list, faded. A drop is turned into two positions in the order
 * on display, shown at once as an optimistic order, then stored and read back through the history
 * store. The look of each row comes from the caller's `row`; this code only wraps it in something
 * that can be dragged.
 */
import {
  closestCenter,
  DndContext,
  DragOverlay,
  PointerSensor,
  useSensor,
  useSensors,
  type DndContextProps,
  type DragEndEvent,
} from "@dnd-kit/core"
import { arrayMove, SortableContext, useSortable, verticalListSortingStrategy } from "@dnd-kit/sortable"
import { startTransition, useOptimistic, useState, type ReactNode } from "react"
import { createPortal } from "react-dom"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { ConversationAvatar } from "../../agents/ConversationAvatar.tsx"
import { storeSortOrders } from "../conversationChanges.ts"
import { refreshConversationHistory } from "../historyStore.ts"
import { ordersAfterDrop } from "../sortOrders.ts"

interface PinnedConversationsProps {
  conversations: LocalConversation[]
  mayDrag: boolean
  row(conversation: LocalConversation): ReactNode
}

/** The pinned conversations, in an order that the user changes by dragging them. */
export function PinnedConversations({ conversations, mayDrag, row }: PinnedConversationsProps) {
  // A shorter movement is a click.
  const sensors = useSensors(useSensor(PointerSensor, { activationConstraint: { distance: 8 } }))
  // Set only between the start and the end or cancelling of a drag; it decides whether the overlay
  // holds a card.
  const [dragged, setDragged] = useState<LocalConversation>()
  // Dropped, a conversation stays where it is while its place is being stored.
  const [shown, show] = useOptimistic(conversations)

  const drop = ({ active, over }: DragEndEvent) => {
    setDragged(undefined)
    // Both positions are looked up in `shown`, the order on screen, and not in `conversations`,
    // which can still be the older one while a drop is being stored.
    const from = shown.findIndex(({ id }) => id === active.id)
    const to = shown.findIndex(({ id }) => id === over?.id)
    // Released over no row, `over` is null and `to` is -1; released on its own place, nothing has
    // changed. Neither is stored.
    if (from < 0 || to < 0 || from === to) return
    startTransition(async () => {
      // With A, B, C and a drag from 0 to 2, this shows B, C, A. The `shown` of this closure
      // remains A, B, C, so the next line hands over the order before the move together with both
      // positions.
      show(arrayMove(shown, from, to))
      await storeSortOrders(ordersAfterDrop(shown, from, to))
      // Awaited inside the transition because the optimistic order lasts only as long as the
      // action: ending it before the store is refreshed would let the row jump back to its old
      // place.
      await refreshConversationHistory()
    })
  }

  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      accessibility={POINTER_ONLY}
      onDragStart={({ active }) => setDragged(shown.find(({ id }) => id === active.id))}
      onDragEnd={drop}
      onDragCancel={() => setDragged(undefined)}
    >
      <SortableContext items={shown} strategy={verticalListSortingStrategy} disabled={!mayDrag}>
        {shown.map((conversation) => (
          <SortableHistoryItem key={conversation.id} id={conversation.id}>
            {row(conversation)}
          </SortableHistoryItem>
        ))}
      </SortableContext>
      {/* Outside the list, which would cut it off. */}
      {createPortal(
        <DragOverlay dropAnimation={null}>
          {dragged && <DragPreviewCard conversation={dragged} />}
        </DragOverlay>,
        document.body,
      )}
    </DndContext>
  )
}

/** The library would tell, in English, of keys that move nothing here. */
const POINTER_ONLY: DndContextProps["accessibility"] = {
  screenReaderInstructions: { draggable: "" },
  announcements: {
    onDragStart: () => undefined,
    onDragOver: () => undefined,
    onDragEnd: () => undefined,
    onDragCancel: () => undefined,
  },
}

function SortableHistoryItem({ id, children }: { id: string; children: ReactNode }) {
  // Only the vertical part of the transform is applied below, so rows slide up and down and are
  // neither shifted sideways nor scaled.
  const { setNodeRef, listeners, transform, transition, isDragging } = useSortable({ id })
  return (
    <div
      ref={setNodeRef}
      {...listeners}
      style={{
        transform: transform ? `translateY(${transform.y}px)` : undefined,
        transition,
        opacity: isDragging ? 0.4 : undefined,
      }}
    >
      {children}
    </div>
  )
}

function DragPreviewCard({ conversation }: { conversation: LocalConversation }) {
  return (
    <div className="history-dragged">
      <ConversationAvatar conversation={conversation} />
      <span className="history-name">{conversation.name}</span>
    </div>
  )
}
