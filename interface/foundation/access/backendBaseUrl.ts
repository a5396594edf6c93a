import { desktopApi } from "../bridge/desktopApi.ts"

export function backendUrlOfPort(port: unknown): string {
  const valid = typeof port === "number" && Number.isInteger(port) && port >= 1 && port <= 65535
  return `http://localhost:${valid ? port : 3100}`
}

/** Where the local backend answers; callers append `/api/...`. */
export const backendBaseUrl = backendUrlOfPort(desktopApi()?.backendPort)
