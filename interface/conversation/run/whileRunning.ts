import { setRunning } from "#interface/foundation/conversations/runState.ts"
import { holdMessages } from "../messages/conversationMessages.ts"
import { followRun } from "./runStatus.ts"

interface Running {
  works: number
  end(): void
}

const runs = new Map<string, Running>()

/**
 * The conversation counts as running from the first of these works to the end of the last. Its rows and its status line
 * follow the agent all that time, whether or not a screen shows them.
 */
export async function whileRunning<Result>(
  conversationId: string,
  work: () => Promise<Result>,
): Promise<Result> {
  const running = runs.get(conversationId) ?? begin(conversationId)
  running.works++
  try {
    return await work()
  } finally {
    running.works--
    if (running.works === 0) running.end()
  }
}

function begin(conversationId: string): Running {
  setRunning(conversationId, true)
  const releaseMessages = holdMessages(conversationId)
  const stopFollowing = followRun(conversationId)
  const running: Running = {
    works: 0,
    end() {
      runs.delete(conversationId)
      stopFollowing()
      releaseMessages()
      setRunning(conversationId, false)
    },
  }
  runs.set(conversationId, running)
  return running
}
