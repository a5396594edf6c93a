import type { MailEnvironment } from "../provider.ts"
import { type HttpAnswer, timedRequest } from "../timedRequest.ts"

/** What a provider answers, through the hosted gateway, to a code or to a refresh token. */
export interface TokenAnswer {
  readonly access_token?: unknown
  readonly refresh_token?: unknown
  /** Seconds. */
  readonly expires_in?: unknown
  readonly id_token?: unknown
}

export const AUTHORIZATION_LIMIT = 15_000

/** The hosted gateway holds the providers' client secrets: it alone exchanges codes and renews tokens. */
export function askGateway(environment: MailEnvironment, path: string, body?: object): Promise<HttpAnswer> {
  return timedRequest(environment, environment.hosts.gateway + path, {
    limit: AUTHORIZATION_LIMIT,
    ...(body && {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify(body),
    }),
  })
}
