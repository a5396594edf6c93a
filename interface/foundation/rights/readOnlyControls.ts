import type { Permission } from "#common/rights/rights.ts"

export const READ_ONLY_REASON =
  "Lecture seule : votre accès à ce module, sur ce projet, ne permet pas de modifier."
export const ARCHIVED_REASON = "Projet archivé : il se consulte, il ne se modifie plus."

export function missingPermissionReason(permission: Permission): string {
  return `Il vous faut une permission que vous n’avez pas sur ce projet (${permission}).`
}

/**
 * On a control that the rights switched off: "1" when it was enabled before, "deja" when its screen had disabled it
 * already, so that giving it back does not enable it.
 */
export const OFF_MARK = "data-lecture-desactive"
const REASON_MARK = "data-lecture-motif"

/** The control's label as the patterns read it; a title that only gives our reason is none. */
export function controlLabel(control: Element): string {
  const title = control.getAttribute("title")
  const ownTitle = title === control.getAttribute(REASON_MARK) ? null : title
  const label = control.getAttribute("aria-label") || control.textContent?.trim() || ownTitle || ""
  return label.replace(/\s+/g, " ").trim()
}

export function disableForReadOnly(control: Element, reason: string): void {
  const formerReason = control.getAttribute(REASON_MARK)
  if (!control.hasAttribute(OFF_MARK)) {
    control.setAttribute(OFF_MARK, control.hasAttribute("disabled") ? "deja" : "1")
    control.setAttribute("aria-disabled", "true")
  }
  if (formerReason !== reason) {
    const title = control.getAttribute("title")
    if (!title || title === formerReason) control.setAttribute("title", reason)
    control.setAttribute(REASON_MARK, reason)
  }
  if (canBeDisabled(control) && !control.disabled) control.disabled = true
}

export function restoreControl(control: Element): void {
  const mark = control.getAttribute(OFF_MARK)
  if (mark === null) return
  if (control.getAttribute("title") === control.getAttribute(REASON_MARK)) control.removeAttribute("title")
  for (const name of [OFF_MARK, REASON_MARK, "aria-disabled"]) control.removeAttribute(name)
  if (mark === "1" && canBeDisabled(control)) control.disabled = false
}

/** The screen itself enabled or disabled a control that we hold: remembered for when it is given back. */
export function noteScreenChange(control: Element): void {
  if (control.hasAttribute(OFF_MARK))
    control.setAttribute(OFF_MARK, control.hasAttribute("disabled") ? "deja" : "1")
}

function canBeDisabled(control: Element): control is Element & { disabled: boolean } {
  return "disabled" in control
}
