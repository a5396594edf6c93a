import type { Database } from "#backend/storage/database.ts"

export interface JobKey {
  tenant: string
  name: string
  /** What the job works on, when the same job may run for several things at once. */
  subject?: string
  /** The project that cannot be deleted while the job runs. */
  project?: string | null
}

export interface Job {
  /** `interrupted`: the application ended while it ran. */
  state: "running" | "done" | "failed" | "interrupted"
  startedAt: string
  endedAt: string | null
  result: unknown
}

/** Work that goes on after the answer. One run of a job at a time; the state of the last one is kept. */
export class Jobs {
  readonly #database: Database
  readonly #now: () => Date

  constructor(database: Database, now: () => Date) {
    this.#database = database
    this.#now = now
    database.statement("UPDATE job SET state = 'interrupted' WHERE state = 'running'").run()
  }

  /** Starts the work, unless a run of the same job is under way. Tells whether it did. */
  start(key: JobKey, work: () => Promise<unknown>): boolean {
    if (this.find(key)?.state === "running") return false
    const { tenant, name, subject = "", project = null } = key
    this.#database
      .statement("INSERT OR REPLACE INTO job VALUES (?, ?, ?, ?, 'running', ?, NULL, NULL)")
      .run(tenant, name, subject, project, this.#now().toISOString())
    // Once the transaction that asks for the work is through; undone, it asks for nothing.
    Promise.resolve()
      .then(() => (this.find(key)?.state === "running" ? work() : null))
      .then(
        (result) => this.#end(key, "done", result),
        (error) => {
          console.error(`[${name}]`, error)
          this.#end(key, "failed", null)
        },
      )
    return true
  }

  find({ tenant, name, subject = "" }: JobKey): Job | undefined {
    const row = this.#database
      .statement("SELECT * FROM job WHERE tenant = ? AND name = ? AND subject = ?")
      .get(tenant, name, subject)
    return (
      row && {
        state: row.state as Job["state"],
        startedAt: String(row.started_at),
        endedAt: row.ended_at as string | null,
        result: JSON.parse(String(row.result)),
      }
    )
  }

  isBusyWith(tenant: string, project: string): boolean {
    return !!this.#database
      .statement("SELECT 1 FROM job WHERE tenant = ? AND project = ? AND state = 'running'")
      .get(tenant, project)
  }

  #end({ tenant, name, subject = "" }: JobKey, state: Job["state"], result: unknown): void {
    this.#database
      .statement(
        "UPDATE job SET state = ?, ended_at = ?, result = ? WHERE tenant = ? AND name = ? AND subject = ?",
      )
      .run(state, this.#now().toISOString(), JSON.stringify(result ?? null), tenant, name, subject)
  }
}
