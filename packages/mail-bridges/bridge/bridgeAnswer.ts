export interface BridgeErrorBody {
  readonly error: string
  readonly code?: string
  readonly statutFournisseur?: number
}

/** A failure that has its own answer to the local backend. */
export class BridgeRefusal extends Error {
  readonly status: number
  readonly body: BridgeErrorBody

  constructor(status: number, body: BridgeErrorBody) {
    super(body.error)
    this.status = status
    this.body = body
  }
}
