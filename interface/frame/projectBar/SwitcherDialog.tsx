/*
 * Shows a modal choice of project, with a search field above grouped entries, placed under the
 * button that opened it. Each render passes the list and the search text through switcherSections
 * and draws what comes back. Choosing an entry, pressing Escape or pressing outside all end in the
 * close callback, which makes the parent unmount the dialog. Keyboard moves are worked out from
 * the DOM, so an entry must carry data-entry to be reached by the arrows.
 */
import { Layers, Search, X } from "lucide-react"
import {
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
  type KeyboardEvent,
  type RefObject,
} from "react"
import { recentProjects } from "#interface/foundation/projects/recentProjects.ts"
import type { ProjectListEntry } from "../projects/projectList.ts"
import { ProjectMonogram } from "../projects/ProjectMonogram.tsx"
import { useScreenfulFirst } from "../projects/useScreenfulFirst.ts"
import type { ProjectSwitcherProps } from "./ProjectSwitcher.tsx"
import { switcherSections, type ProjectSection } from "./projectSearch.ts"

/**
 * Least distance in pixels from the left edge of the window.
 */
const MARGIN = 12
/** With its margin, what the dialog takes of the window's width. */
const ROOM = 432

interface SwitcherDialogProps extends ProjectSwitcherProps {
  trigger: RefObject<HTMLButtonElement | null>
  close(): void
}

export function SwitcherDialog({ projets, id, tous, choisir, trigger, close }: SwitcherDialogProps) {
  const dialog = useRef<HTMLDialogElement>(null)
  const [search, setSearch] = useState("")
  // The function itself is passed as the initializer, so the recent projects are read once, at
  // mounting, and their order stays still while the dialog is open.
  const [recents] = useState(recentProjects)
  const place = usePlaceUnder(trigger)
  const sections = switcherSections(projets, recents, search)

  // The element is closed when React inserts it. A layout effect opens it before the browser
  // paints, so no frame shows the page without it.
  useLayoutEffect(() => {
    const element = dialog.current!
    element.showModal()
    // Closing gives the focus back to the trigger; merely disappearing would not.
    return () => element.close()
  }, [])

  const choose = (chosen: string) => {
    close()
    choisir(chosen)
  }

  return (
    <dialog
      ref={dialog}
      className="switcher"
      style={place}
      aria-label="Changer de projet"
      onCancel={(event) => {
        // Left alone, Escape would close the element while isOpen stayed true in the switcher. The
        // state does the closing instead.
        event.preventDefault()
        close()
      }}
      onMouseDown={(event) => {
        // A press on the backdrop targets the dialog element itself, while one on the content
        // targets something inside it. This needs switcher-body to cover the dialog's box: padding
        // on the dialog would count as outside.
        if (event.target !== event.currentTarget) return
        // The press would take the focus from the button that gets it back.
        event.preventDefault()
        close()
      }}
      onKeyDown={(event) => moveFocus(event, dialog.current!)}
    >
      <div className="switcher-body">
        <header className="switcher-search">
          <Search aria-hidden size={16} strokeWidth={1.75} />
          <input
            type="text"
            aria-label="Rechercher un projet"
            placeholder="Nom du projet ou localisation…"
            spellCheck={false}
            value={search}
            onChange={(event) => setSearch(event.target.value)}
          />
          <button
            type="button"
            className="frame-icon-button"
            aria-label="Fermer le choix de projet"
            onClick={close}
          >
            <X aria-hidden size={16} strokeWidth={1.75} />
          </button>
        </header>
        <div className="switcher-list">
          {tous && !search.trim() && (
            <button
              type="button"
              className="switcher-entry"
              data-entry
              aria-current={id ? undefined : "true"}
              onClick={() => choose("")}
            >
              <span className="project-monogram" aria-hidden>
                <Layers size={16} strokeWidth={1.75} />
              </span>
              <span className="switcher-name">Tous les projets</span>
            </button>
          )}
          {sections.map((section) => (
            <SwitcherSection key={section.titre} section={section} currentId={id} choose={choose} />
          ))}
          {sections.length === 0 && (
            <p className="switcher-empty">
              {projets.length === 0
                ? "Aucun projet accessible pour le moment."
                : "Aucun projet ne correspond à votre recherche."}
            </p>
          )}
        </div>
        <footer>Le module ouvert est conservé quand il est disponible pour le projet.</footer>
      </div>
    </dialog>
  )
}

/**
 * A component of its own because it calls a hook: the number of sections changes with the search,
 * and hooks may not be called in a loop of varying length.
 */
function SwitcherSection({
  section: { titre, projets },
  currentId,
  choose,
}: {
  section: ProjectSection
  currentId: string | null
  choose(id: string): void
}) {
  const shown = useScreenfulFirst(projets, 16)
  return (
    <section aria-label={titre}>
      <h2>{titre}</h2>
      {shown.map((project) => (
        <SwitcherEntry
          key={project.id}
          project={project}
          isCurrent={project.id === currentId}
          choose={choose}
        />
      ))}
    </section>
  )
}

function SwitcherEntry({
  project: { id, name, address },
  isCurrent,
  choose,
}: {
  project: ProjectListEntry
  isCurrent: boolean
  choose(id: string): void
}) {
  return (
    <button
      type="button"
      className="switcher-entry"
      data-entry
      aria-current={isCurrent ? "true" : undefined}
      onClick={() => choose(id)}
    >
      <ProjectMonogram name={name} isCurrent={isCurrent} />
      <span className="switcher-name">
        {name}
        {address && <small>{address}</small>}
      </span>
      {isCurrent && (
        <span role="img" aria-label="Projet actif" className="switcher-mark">
          ✓
        </span>
      )}
    </button>
  )
}

/** Under the trigger, and whole in the window. */
function usePlaceUnder(trigger: RefObject<HTMLElement | null>): { top: number; left: number } {
  // Subscribes to resizing for the sake of a new render, in which the trigger is measured again
  // along with the width.
  const width = useSyncExternalStore(
    (changed) => {
      window.addEventListener("resize", changed)
      return () => window.removeEventListener("resize", changed)
    },
    () => window.innerWidth,
  )
  const { bottom = 0, left = 0 } = trigger.current?.getBoundingClientRect() ?? {}
  // In a window 1000 wide, a trigger at 700 gives min(700, 568) = 568, so the dialog still fits on
  // the right. In one 400 wide, 400 - 432 = -32 is raised to the margin of 12.
  return { top: bottom + 8, left: Math.max(MARGIN, Math.min(left, width - ROOM)) }
}

/**
 * Arrows go round the project entries; Tab and Shift+Tab go round the field and the buttons. The
 * stops are read at each key press, since the search changes them.
 */
function moveFocus(event: KeyboardEvent, dialog: HTMLElement): void {
  const isArrow = event.key === "ArrowDown" || event.key === "ArrowUp"
  if (!isArrow && event.key !== "Tab") return
  const stops = [...dialog.querySelectorAll<HTMLElement>(isArrow ? "[data-entry]" : "input, button")]
  // Gives -1 when the focus is on no stop, as when an arrow is pressed in the search field.
  const at = stops.indexOf(document.activeElement as HTMLElement)
  const isBack = isArrow ? event.key === "ArrowUp" : event.shiftKey
  // The browser moves the focus by itself, except out of the dialog.
  if (!isArrow && at !== (isBack ? 0 : stops.length - 1)) return
  event.preventDefault()
  // From -1, down gives 0, the first entry, and up gives the last. With five entries, down from 4
  // gives 5 % 5 = 0. With none, the index matches nothing and the optional call does nothing.
  const next = isBack ? (at <= 0 ? stops.length - 1 : at - 1) : (at + 1) % stops.length
  stops[next]?.focus()
}
