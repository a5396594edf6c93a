import { localStore, type SafeStorage } from "#interface/foundation/storage/safeStorage.ts"

const SENT_KEY = "orvel_commands_sent"
const REMEMBERED = 200

/** A window that was duplicated holds a copy of the other's queue. */
export interface OtherWindows {
  /** Runs when no other window sends a command of this conversation. */
  takeTurn(conversationId: string, work: () => Promise<void>): Promise<void>
  /** Marks the command as sent; false when another window has sent it. */
  claim(commandId: string): Promise<boolean>
}

export function createOtherWindows(
  storage: SafeStorage = localStore,
  // A browser has no locks for a page served without encryption.
  locks: LockManager | undefined = navigator.locks,
): OtherWindows {
  /** Storage reaches the other windows a moment late: a lock kept as long as this one stands for the mark meanwhile. */
  function holdCommand(commandId: string): Promise<boolean> {
    const { promise, resolve } = Promise.withResolvers<boolean>()
    void locks?.request(`${SENT_KEY}/${commandId}`, { ifAvailable: true }, (lock) => {
      resolve(lock !== null)
      return lock && new Promise(() => {})
    })
    return locks ? promise : Promise.resolve(true)
  }

  return {
    takeTurn: (conversationId, work) =>
      locks ? locks.request(`${SENT_KEY}/${conversationId}`, work) : work(),
    async claim(commandId) {
      const isHeld = await holdCommand(commandId)
      const stored = storage.getJson(SENT_KEY)
      const sent: unknown[] = Array.isArray(stored) ? stored : []
      if (!isHeld || sent.includes(commandId)) return false
      storage.setJson(SENT_KEY, [commandId, ...sent].slice(0, REMEMBERED))
      return true
    },
  }
}
