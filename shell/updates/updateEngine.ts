import type { EventEmitter } from "node:events"

/** What brings new versions: it downloads what it finds by itself, and installs it at the next quit at the latest. */
export interface UpdateEngine extends EventEmitter<UpdateEngineEvents> {
  /** Ends, or fails, once the feed has been read; a download goes on by itself. */
  check(): Promise<void>
  /** Installs what was downloaded and starts the application again. */
  quitAndInstall(): void
}

export interface UpdateEngineEvents {
  checking: []
  available: [version: string]
  upToDate: []
  progress: [percentage: number]
  downloaded: [version: string]
  error: [error: unknown]
}

/** Where the system itself unpacks and checks what the engine downloaded. */
export interface NativeUpdater extends EventEmitter<{ ready: []; error: [error: unknown] }> {}
