import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"

/** The space of another firm, into which the user is invited. */
export interface FirmWorkspace {
  cabinet: string
  nom: string
  /** The projects it opened to the user. */
  chantiers: unknown[]
}

export interface FirmWorkspaces {
  espaces: FirmWorkspace[]
  /** The one in force; null for the user's own firm. */
  cabinet: string | null
}

async function read<Body>(path: string): Promise<Partial<Body>> {
  try {
    const response = await authFetch(backendBaseUrl + path)
    return response.ok ? ((await response.json()) as Partial<Body>) : {}
  } catch {
    return {}
  }
}

export async function readFirmWorkspaces(): Promise<FirmWorkspaces> {
  const [{ espaces = [] }, { cabinet = null }] = await Promise.all([
    read<Pick<FirmWorkspaces, "espaces">>("/api/espaces"),
    read<Pick<FirmWorkspaces, "cabinet">>("/api/espace"),
  ])
  return { espaces, cabinet }
}

/** Answers whether the backend now works in that space. */
export async function enterFirmWorkspace(cabinet: string | null): Promise<boolean> {
  try {
    const response = await authFetch(`${backendBaseUrl}/api/espace`, {
      method: "POST",
      headers: { "content-type": "application/json" },
      body: JSON.stringify({ cabinet }),
    })
    return response.ok
  } catch {
    return false
  }
}
