import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"

export const SORT_ORDER_STEP = 1_000

export interface SortOrder {
  id: string
  sortOrder: number
}

export function sortOrderOf({ extra }: LocalConversation): number | undefined {
  return extra.sortOrder
}

/** Where a pinned conversation dropped between two others stands; an order is missing at either end. */
export function sortOrderBetween(before: number | undefined, after: number | undefined): number {
  if (before === undefined) return after === undefined ? SORT_ORDER_STEP : after - SORT_ORDER_STEP
  return after === undefined ? before + SORT_ORDER_STEP : (before + after) / 2
}

/**
 * Whether the orders no longer tell the sequence they are given in: cut in two again and again, they end up too close;
 * and one that was never stored may be lower than the one before.
 */
export function needsSortRenumber(sequence: readonly SortOrder[]): boolean {
  return sequence.some(
    ({ sortOrder }, position) => position > 0 && sortOrder - sequence[position - 1]!.sortOrder < 1,
  )
}

export function renumberSortOrders(sequence: readonly { id: string }[]): SortOrder[] {
  return sequence.map(({ id }, position) => ({ id, sortOrder: (position + 1) * SORT_ORDER_STEP }))
}

export function fillSortOrders(items: readonly LocalConversation[]): SortOrder[] {
  return items.map((item, position) => ({
    id: item.id,
    sortOrder: sortOrderOf(item) ?? (position + 1) * SORT_ORDER_STEP,
  }))
}

/** The orders to store so that the conversation moved from one place of the list to another stays there. */
export function ordersAfterDrop(pinned: readonly LocalConversation[], from: number, to: number): SortOrder[] {
  const others = fillSortOrders(pinned).toSpliced(from, 1)
  const sortOrder = sortOrderBetween(others[to - 1]?.sortOrder, others[to]?.sortOrder)
  const placed = others.toSpliced(to, 0, { id: pinned[from]!.id, sortOrder })
  const orders = needsSortRenumber(placed) ? renumberSortOrders(placed) : placed
  const stored = new Map(pinned.map((one) => [one.id, sortOrderOf(one)]))
  return orders.filter((order) => stored.get(order.id) !== order.sortOrder)
}
