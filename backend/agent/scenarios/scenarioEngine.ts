import { setTimeout as wait } from "node:timers/promises"
import type { RunEvent } from "#common/conversation/runEvents.ts"
import { AgentFailure, BrokenConnection, type Engine } from "../engine.ts"
import { SCENARIOS } from "./scenarios.ts"

/** Plays an answer written beforehand: every kind of event, at a steady pace, without model or document. */
export function scenarioEngine(name: string): Engine {
  return async ({ signal, publish }, tell) => {
    const steps = SCENARIOS[name]?.()
    if (!steps) throw new AgentFailure(`Scénarios : ${Object.keys(SCENARIOS).join(", ")}.`)
    for (const step of steps) {
      if ("wait" in step) await wait(step.wait, undefined, { signal })
      else if ("publish" in step) await publish?.(step.publish)
      else if ("fail" in step) throw new AgentFailure(step.fail)
      else if ("breakConnection" in step) throw new BrokenConnection()
      else tell(step satisfies RunEvent)
    }
  }
}
