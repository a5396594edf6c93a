import type { Engine } from "./engine.ts"

/** A connected model when there is a key, else the search through the documents. */
export async function chooseEngine(
  environment: NodeJS.ProcessEnv,
  fetch: typeof globalThis.fetch,
  message: string,
): Promise<Engine> {
  const scenario = scenarioOf(environment, message)
  if (scenario) return (await import("./scenarios/scenarioEngine.ts")).scenarioEngine(scenario)
  if (environment.ANTHROPIC_API_KEY)
    return (await import("./model/modelEngine.ts")).createModelEngine(environment, fetch)
  return (await import("./search/searchEngine.ts")).searchEngine
}

/** Tests and demonstrations may ask for an answer written beforehand. */
function scenarioOf(environment: NodeJS.ProcessEnv, message: string): string | undefined {
  if (environment.ORVEL_AGENT_SCENARIO) return environment.ORVEL_AGENT_SCENARIO
  return environment.ORVEL_DEMO === "1" ? /^\/scenario (\w+)/.exec(message)?.[1] : undefined
}
