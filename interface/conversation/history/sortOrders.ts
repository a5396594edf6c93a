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

/** Orders cut in two again and again end up too close to be told apart. */
export function needsSortRenumber(items: readonly LocalConversation[]): boolean {
  const orders = items
    .map(sortOrderOf)
    .filter((order) => order !== undefined)
    .sort((one, other) => one - other)
  return orders.some((order, position) => position > 0 && order - orders[position - 1]! < 1)
}

export function renumberSortOrders(items: readonly LocalConversation[]): SortOrder[] {
  return items.map(({ id }, position) => ({ id, sortOrder: (position + 1) * SORT_ORDER_STEP }))
}

export function fillSortOrders(items: readonly LocalConversation[]): SortOrder[] {
  return items.map((item, position) => ({
    id: item.id,
    sortOrder: sortOrderOf(item) ?? (position + 1) * SORT_ORDER_STEP,
  }))
}
