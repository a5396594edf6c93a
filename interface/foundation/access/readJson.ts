import { authFetch } from "./authFetch.ts"
import { backendBaseUrl } from "./backendBaseUrl.ts"
import { jsonOrThrow } from "./httpErrors.ts"

/** What the backend answers at a path that begins with `/api/`. */
export async function readJson<Body>(path: string): Promise<Body> {
  return jsonOrThrow<Body>(await authFetch(backendBaseUrl + path))
}
