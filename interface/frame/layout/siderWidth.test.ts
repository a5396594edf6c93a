/*
 * Checks the drag thresholds and the sider's width near their limits.
 */
import { expect, test } from "vitest"
import { collapsedAfterDrag, siderWidth } from "./siderWidth.ts"

// The middle is 157, the margin 6. From 250, -98 gives 152, still above 151: open. From 64, 99
// gives 163, no longer below 163: open.
test.each([
  { from: "open", moved: -98, collapsed: false },
  { from: "open", moved: -100, collapsed: true },
  { from: "collapsed", moved: 98, collapsed: true },
  { from: "collapsed", moved: 99, collapsed: false },
])("dragged from $from by $moved: collapsed is $collapsed", ({ from, moved, collapsed }) => {
  expect(collapsedAfterDrag(from === "collapsed", from === "collapsed", moved)).toBe(collapsed)
})

// 1000 × 0.67 is 670, cut to 420; 320 gives 214, raised to 260.
test.each([
  [false, 1000, 250],
  [true, 1000, 420],
  [true, 500, 335],
  [true, 320, 260],
])("small %j, window %i: %i wide", (isMobile, windowWidth, width) => {
  expect(siderWidth(isMobile, windowWidth)).toBe(width)
})
