/*
 * Keeps the uploads in progress in one store shared by the page and sums them up for display.
 * `trackUpload` adds an entry and hands back the two functions that change and remove it;
 * `useUploadProgress` draws again whenever the store changes.
 */
import { useSyncExternalStore } from "react"
import { createPageStore } from "#interface/foundation/state/pageStore.ts"

interface Upload {
  /** Bytes. */
  size: number
  percent: number
}

export interface UploadProgress {
  activeCount: number
  /** A large file counts for more than a small one. */
  overallPercent: number
}

const uploads = createPageStore<ReadonlyMap<object, Upload>>(new Map())

/** Counts an upload among those in progress until `finish`. */
export function trackUpload(size: number): { onProgress(percent: number): void; finish(): void } {
  // An empty object serves as a key by identity, so two uploads of equal size never share an
  // entry.
  const upload = {}
  // A new map each time: `useSyncExternalStore` notices a change only when the reference differs.
  const note = (percent: number) => uploads.update((before) => new Map(before).set(upload, { size, percent }))
  note(0)
  return {
    onProgress(percent) {
      // A percentage that comes after `finish` would otherwise put the upload back.
      if (uploads.get().has(upload)) note(percent)
    },
    finish: () => uploads.update((before) => new Map([...before].filter(([known]) => known !== upload))),
  }
}

export function uploadProgressOf(active: readonly Upload[]): UploadProgress {
  // With no upload, or only empty files, the total is 0 and the division is avoided.
  const total = active.reduce((sum, { size }) => sum + size, 0)
  const sent = active.reduce((sum, { size, percent }) => sum + size * percent, 0)
  return { activeCount: active.length, overallPercent: total === 0 ? 0 : Math.round(sent / total) }
}

export function useUploadProgress(): UploadProgress {
  return uploadProgressOf([...useSyncExternalStore(uploads.subscribe, uploads.get).values()])
}
