import type { ReactNode } from "react"
import { errorText } from "../access/httpErrors.ts"
import type { Reading } from "./useReading.ts"

interface LoadFailureProps {
  error: unknown
  /** Completes « Impossible de … »: « charger vos projets ». */
  action: string
  onRetry: () => unknown
}

export function LoadFailure({ error, action, onRetry }: LoadFailureProps) {
  return (
    <div role="alert" className="lecture-echec">
      <p>{errorText(error, action)}</p>
      <button type="button" className="btn sm" onClick={() => void onRetry()}>
        Réessayer
      </button>
    </div>
  )
}

interface LoadedProps<Data> {
  reading: Reading<Data>
  action: string
  /** Shown before the first answer. */
  attente?: string
  children: (data: Data) => ReactNode
}

/** What a screen read, or that it is being read, or why it could not be. What was read stays when a later read fails. */
export function Loaded<Data>({ reading, action, attente = "Chargement…", children }: LoadedProps<Data>) {
  const { data, error, isReading, reload } = reading
  return (
    <>
      {error !== undefined && !isReading && <LoadFailure error={error} action={action} onRetry={reload} />}
      {data !== undefined && children(data)}
      {data === undefined && isReading && (
        <p role="status" className="msg">
          {attente}
        </p>
      )}
    </>
  )
}
