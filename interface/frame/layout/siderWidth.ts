export const SIDER_WIDTH = 250
export const SIDER_COLLAPSED_WIDTH = 64
const TOGGLE_POINT = Math.round((SIDER_WIDTH + SIDER_COLLAPSED_WIDTH) / 2)
/** Keeps a hand that trembles at the middle from opening and closing the sider. */
const TOGGLE_MARGIN = 6

const MOBILE_RATIO = 0.67
const MOBILE_MIN = 260
const MOBILE_MAX = 420

export function siderWidth(isMobile: boolean, windowWidth: number): number {
  if (!isMobile) return SIDER_WIDTH
  return Math.min(MOBILE_MAX, Math.max(MOBILE_MIN, Math.round(windowWidth * MOBILE_RATIO)))
}

/** Whether the sider is collapsed once its edge was dragged by `moved` pixels. */
export function collapsedAfterDrag(startedCollapsed: boolean, isCollapsed: boolean, moved: number): boolean {
  const width = (startedCollapsed ? SIDER_COLLAPSED_WIDTH : SIDER_WIDTH) + moved
  return isCollapsed ? width < TOGGLE_POINT + TOGGLE_MARGIN : width <= TOGGLE_POINT - TOGGLE_MARGIN
}
