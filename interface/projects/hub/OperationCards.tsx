/*
 * Shows the projects of the shared `useProjects` state as cards, a step at a time. An error takes
 * the whole place only while the list has never been read; later it stands above the cards already
 * held. The user asks for more with a button, which enlarges the slice without a new request.
 */
import { useMemo, useState } from "react"
import { useNavigate } from "react-router"
import type { Operation } from "#common/projects/project.ts"
import { useProjects } from "#interface/frame/projects/ProjectsProvider.tsx"
import { useScreenfulFirst } from "#interface/frame/projects/useScreenfulFirst.ts"
import { HubEmpty, HubError, HubLoading } from "./HubState.tsx"
import { TYPOLOGIE_LABELS } from "./typologies.ts"

/**
 * With 250 projects, 100 are offered, then 200, then the limit becomes 300: the slice ends at 250
 * and the button goes.
 */
const STEP = 100

/** The site sheets of the firm; nothing when there is none and one is being filled in. */
export function OperationCards({ isCreating }: { isCreating: boolean }) {
  // Must be rendered where `useProjects` has a value; destructuring would throw without one.
  const { operations, lue, loading, erreur, recharger } = useProjects()!
  const [shown, setShown] = useState(STEP)
  // Keeps the same array until the list or the limit changes, so `useScreenfulFirst` is not given
  // a new one at each render.
  const page = useMemo(() => operations.slice(0, shown), [operations, shown])
  const cards = useScreenfulFirst(page, 24)
  if (erreur && !lue) return <HubError texte={erreur} retry={() => void recharger()} />
  // Neither read nor loading: nothing is rendered.
  if (!lue) return loading && <HubLoading />
  if (operations.length === 0)
    return (
      !isCreating && (
        <HubEmpty titre="Aucun projet">Créez votre premier projet pour démarrer un CR de chantier.</HubEmpty>
      )
    )
  return (
    <>
      {erreur && <HubError texte={erreur} retry={() => void recharger()} />}
      <div className="hub-grid">
        {cards.map((operation) => (
          <OperationCard key={operation.id} operation={operation} />
        ))}
      </div>
      {operations.length > shown && (
        <button type="button" className="frame-button hub-more" onClick={() => setShown(shown + STEP)}>
          Charger plus — {shown} / {operations.length} projets
        </button>
      )}
    </>
  )
}

function OperationCard({ operation }: { operation: Operation }) {
  // `_count` may be absent, in which case both counts read 0.
  const { id, nom, localisation, typologie, _count } = operation
  const navigate = useNavigate()
  return (
    <button
      type="button"
      className="hub-card project-tile"
      onClick={() => void navigate(`/operations/${encodeURIComponent(id)}`)}
    >
      <strong title={nom}>{nom}</strong>
      <span title={localisation}>{localisation}</span>
      <small>
        {typologie && <span>{TYPOLOGIE_LABELS[typologie] ?? typologie}</span>}
        <span>
          {_count?.lots ?? 0} lots · {_count?.crs ?? 0} CR
        </span>
      </small>
    </button>
  )
}
