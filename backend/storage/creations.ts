import type { User } from "#backend/identity/user.ts"
import type { Database } from "./database.ts"

export interface CreationKey {
  user: User
  address: string
  /** Made by the page for this one creation, and sent again with each repeat. */
  clientKey: string
  /** With which the answer is forgotten. */
  project: string | null
}

/**
 * A repeated creation gets the first answer again, marked `rejeu`, and creates nothing. A refused one leaves no trace:
 * its repeat is a first attempt.
 */
export class Creations {
  readonly #database: Database
  readonly #now: () => Date
  readonly #underWay = new Map<string, Promise<object>>()

  constructor(database: Database, now: () => Date) {
    this.#database = database
    this.#now = now
  }

  /** To be called in the transaction of the creation, so that both are kept or neither. */
  once(key: CreationKey, create: () => object): object {
    return this.#find(key) ?? this.#keep(key, create())
  }

  /** For a creation that takes time and ends with `once`: a repeat that comes meanwhile waits for the same answer. */
  async oneAtATime(key: CreationKey, create: () => Promise<object>): Promise<object> {
    const first = this.#find(key)
    if (first) return first
    const name = JSON.stringify(columnsOf(key))
    const underWay = this.#underWay.get(name) ?? create().finally(() => this.#underWay.delete(name))
    this.#underWay.set(name, underWay)
    return underWay
  }

  #find(key: CreationKey): object | undefined {
    const row = this.#database
      .statement(
        "SELECT answer FROM creation WHERE tenant = ? AND user = ? AND address = ? AND client_key = ?",
      )
      .get(...columnsOf(key))
    return row && { ...JSON.parse(String(row.answer)), rejeu: true }
  }

  #keep(key: CreationKey, answer: object): object {
    if (answer instanceof Response) throw new Error("A creation with a key answers a record, not a response.")
    this.#database
      .statement("INSERT INTO creation VALUES (?, ?, ?, ?, ?, ?, ?)")
      .run(...columnsOf(key), key.project, this.#now().toISOString(), JSON.stringify(answer))
    return answer
  }
}

function columnsOf({ user, address, clientKey }: CreationKey): [string, string, string, string] {
  return [user.tenant, user.id, address, clientKey]
}
