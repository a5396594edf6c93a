/*
 * Decides for each control of a zone whether the rights switch it off, and for which reason. A
 * missing permission is looked at first, then read-only access; a control that neither concerns is
 * restored. The judgement rests on marks in the markup, then on labels and field names, so it can
 * be repeated whenever the screen changes.
 */
import type { Permission } from "#common/rights/rights.ts"
import {
  PERMISSION_LABEL_PATTERNS,
  READ_FIELD_NAMES,
  READ_GESTURE_LABELS,
  READ_OK_ZONES,
} from "./controlPatterns.ts"
import {
  ARCHIVED_REASON,
  controlLabel,
  disableForReadOnly,
  missingPermissionReason,
  READ_ONLY_REASON,
  restoreControl,
} from "./readOnlyControls.ts"

export interface ControlRights {
  lectureSeule: boolean
  archive: boolean
  peut: (permission: Permission) => boolean
}

const BUTTONS = 'button, [role="button"], input[type="submit"], input[type="button"]'
export const CONTROLS = `${BUTTONS}, input, textarea, select, [contenteditable="true"]`
/**
 * Types of input that are never taken for data entry, whatever their name.
 */
const NOT_WRITING = new Set(["search", "hidden"])

/** One pass over a zone: switches off the controls that the rights forbid and gives back the others. */
export function applyReadOnly(zone: ParentNode, rights: ControlRights): void {
  for (const control of zone.querySelectorAll(CONTROLS)) applyRights(control, rights)
}

export function applyRights(control: Element, { lectureSeule, archive, peut }: ControlRights): void {
  // Only buttons can need a permission; for a field, read-only access alone counts.
  const permission = control.matches(BUTTONS) ? permissionOf(control) : undefined
  if (permission && !peut(permission)) disableForReadOnly(control, missingPermissionReason(permission))
  else if (lectureSeule && changesSomething(control))
    disableForReadOnly(control, archive ? ARCHIVED_REASON : READ_ONLY_REASON)
  else restoreControl(control)
}

function permissionOf(button: Element): Permission | undefined {
  // The nearest mark, on the button or around it, outweighs the label.
  const marked = button.closest("[data-permission]")?.getAttribute("data-permission")
  if (marked) return marked as Permission
  const label = controlLabel(button)
  return PERMISSION_LABEL_PATTERNS.find(([, pattern]) => pattern.test(label))?.[0]
}

function changesSomething(control: Element): boolean {
  // Must come before the usable zones, so that a control marked as editing stays off even inside
  // one of them.
  if (control.closest("[data-edition]")) return true
  if (control.closest(READ_OK_ZONES)) return false
  return control.matches(BUTTONS) ? !READ_GESTURE_LABELS.test(controlLabel(control)) : holdsData(control)
}

/** The other fields choose what is shown. */
function holdsData(field: Element): boolean {
  if (NOT_WRITING.has(field.getAttribute("type")?.toLowerCase() ?? "")) return false
  // An absent attribute counts as empty text. The three are joined so that one pattern can search
  // them all, while « projet » must be the whole `aria-label`.
  const names = ["aria-label", "placeholder", "name"].map((name) => field.getAttribute(name) ?? "")
  return names[0]!.trim().toLowerCase() !== "projet" && !READ_FIELD_NAMES.test(names.join(" "))
}
