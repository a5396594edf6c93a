import { existsSync, mkdirSync, readlinkSync, rmSync, writeFileSync } from "node:fs"
import { hostname } from "node:os"
import { join } from "node:path"
import { setTimeout as wait } from "node:timers/promises"
import { isProcessAlive } from "../browser/isProcessAlive.ts"

/**
 * Nothing that a browser offers and an application doesn't: saved passwords, filled-in forms, translations, the date
 * and the file's address on printed pages.
 */
const FIRST_PREFERENCES = {
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
  printing: {
    print_preview_sticky_settings: {
      appState: JSON.stringify({ version: 2, isHeaderFooterEnabled: false, isCssBackgroundEnabled: true }),
    },
  },
  intl: { accept_languages: "fr-FR,fr", selected_languages: "fr-FR,fr" },
}

const ORPHAN_PATIENCE_MS = 5000

/** Makes the browser's folder ready for a start. What the pages keep lies in it. */
export async function prepareProfile(profile: string): Promise<void> {
  const preferences = join(profile, "Default", "Preferences")
  if (!existsSync(preferences)) {
    mkdirSync(join(profile, "Default"), { recursive: true, mode: 0o700 })
    writeFileSync(preferences, JSON.stringify(FIRST_PREFERENCES))
  }
  await freeProfile(profile)
}

/**
 * The browser of a desktop process that was killed may still be ending: a new one would hand its windows to it. And a
 * lock left under another machine name would make the browser refuse the folder for ever.
 */
async function freeProfile(profile: string): Promise<void> {
  const deadline = Date.now() + ORPHAN_PATIENCE_MS
  for (;;) {
    const owner = readOwner(profile)
    if (!owner) return
    if (owner.host !== hostname()) {
      for (const name of ["SingletonLock", "SingletonSocket", "SingletonCookie"])
        rmSync(join(profile, name), { force: true })
      return
    }
    if (!isProcessAlive(owner.pid) || Date.now() > deadline) return
    await wait(20)
  }
}

function readOwner(profile: string): { host: string; pid: number } | null {
  try {
    const [, host, pid] = /^(.*)-(\d+)$/.exec(readlinkSync(join(profile, "SingletonLock"))) ?? []
    return host && pid ? { host, pid: Number(pid) } : null
  } catch {
    return null
  }
}
