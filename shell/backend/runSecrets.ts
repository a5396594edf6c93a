import { createHmac, randomBytes, randomUUID } from "node:crypto"

const MAIL_BRIDGE_LABEL = "orvel-mail-bridge/v1"

/** Drawn at each start and kept in memory only: no page ever sees them. */
export interface RunSecrets {
  /** Known to the desktop process and the backend that it starts, which vouch for each other with it. */
  readonly secretDuShell: string
  /** What the backend shows to the mailbox bridges. */
  readonly secretDuPontMail: string
  /** Starts the backend's scheduled tasks, when the environment gives no other. */
  readonly scheduledTasks: string
}

export function drawRunSecrets(): RunSecrets {
  const secretDuShell = randomBytes(32).toString("hex")
  return {
    secretDuShell,
    secretDuPontMail: createHmac("sha256", secretDuShell).update(MAIL_BRIDGE_LABEL).digest("hex"),
    scheduledTasks: randomUUID(),
  }
}
