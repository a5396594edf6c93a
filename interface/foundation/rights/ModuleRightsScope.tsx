import { useEffect, useLayoutEffect, useMemo, useRef, type ReactNode } from "react"
import { isReadOnly, PERMISSIONS, type ModuleKey } from "#common/rights/rights.ts"
import { applyReadOnly, applyRights, CONTROLS, type ControlRights } from "./applyReadOnly.ts"
import "./moduleRightsScope.css"
import { useMesDroits } from "./projectRights.ts"
import { ARCHIVED_REASON, noteScreenChange, OFF_MARK } from "./readOnlyControls.ts"
import { holdReadOnlyModule } from "./readOnlyModuleGuard.ts"
import { RightsScopeContext, type RightsScopeValue } from "./rightsScope.ts"

export interface ModuleRightsScopeProps {
  module: ModuleKey
  /** The project. */
  operationId: string
  testid?: string
  children: ReactNode
}

/**
 * Every module screen of a project sits in one of these: what the user may not do there is switched off and said. What is
 * drawn outside it, such as a calendar at the end of the document, is held back by the refusal of the module's writes.
 */
export function ModuleRightsScope({ module, operationId, testid, children }: ModuleRightsScopeProps) {
  const zone = useRef<HTMLDivElement>(null)
  const rights = useMesDroits(operationId)
  const archive = rights?.archive ?? false
  const lectureSeule = rights !== null && isReadOnly(rights, module)
  // One text, so that rights read again and unchanged disturb nothing.
  const permissions = rights?.permissions.join(" ")

  const scope = useMemo<RightsScopeValue>(() => {
    const held = permissions === undefined ? null : new Set(permissions.split(" "))
    return { lectureSeule, peut: (permission) => held?.has(permission) ?? true, droitsLus: held !== null }
  }, [lectureSeule, permissions])

  useEffect(() => (lectureSeule ? holdReadOnlyModule(module) : undefined), [lectureSeule, module])
  useLayoutEffect(
    () => keepControlsInLine(zone.current!, { lectureSeule, archive, peut: scope.peut }),
    [lectureSeule, archive, scope],
  )

  return (
    <RightsScopeContext value={scope}>
      <div
        ref={zone}
        className="zone-module"
        data-testid={testid ?? "zone-module"}
        data-lecture-seule={lectureSeule ? "oui" : undefined}
      >
        {lectureSeule && (
          <p role="status" className="zone-lecture-seule" data-testid="zone-module-bandeau">
            {archive
              ? ARCHIVED_REASON
              : "Lecture seule — votre accès à ce module, sur ce projet, permet de consulter, pas de modifier."}
          </p>
        )}
        {children}
      </div>
    </RightsScopeContext>
  )
}

/** Applies the rights now and after every change of the screen; answers what stops it. */
function keepControlsInLine(zone: Element, rights: ControlRights): (() => void) | undefined {
  applyReadOnly(zone, rights)
  if (!rights.lectureSeule && PERMISSIONS.every(rights.peut)) return

  const observer = new MutationObserver((changes) => {
    for (const { type, target } of changes) if (type === "attributes") noteScreenChange(target as Element)
    for (const control of new Set(changes.flatMap(controlsTouched))) applyRights(control, rights)
    // Ours are no changes of the screen, which alone decides what a control is given back to.
    observer.takeRecords()
  })
  observer.observe(zone, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ["disabled"],
  })

  const listening = new AbortController()
  for (const gesture of ["click", "keydown", "beforeinput"])
    zone.addEventListener(gesture, stopOnSwitchedOff, { capture: true, signal: listening.signal })
  return () => {
    observer.disconnect()
    listening.abort()
  }
}

/** Those that came, and the one whose label or state changed: a large table is not judged anew at each key. */
function controlsTouched({ target, addedNodes }: MutationRecord): Element[] {
  const around = (target instanceof Element ? target : target.parentElement)?.closest(CONTROLS)
  const come = [...addedNodes].filter((node) => node instanceof Element)
  return [
    ...(around ? [around] : []),
    ...come.filter((element) => element.matches(CONTROLS)),
    ...come.flatMap((element) => [...element.querySelectorAll(CONTROLS)]),
  ]
}

/** A control without a disabled state of its own, such as a text edited in place, would still answer. */
function stopOnSwitchedOff(event: Event): void {
  if (event instanceof KeyboardEvent && event.key !== "Enter" && event.key !== " ") return
  if (!(event.target as Element).closest(`[${OFF_MARK}]`)) return
  event.preventDefault()
  event.stopPropagation()
}
