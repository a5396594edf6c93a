// @vitest-environment happy-dom
import { beforeEach, expect, test } from "vitest"
import { clearAuthCache, withCsrf } from "../state/csrfCookie.ts"
import { clearLocalConversationState } from "./clearLocalConversationState.ts"
import { safeStorage } from "./safeStorage.ts"
import { setKeyScope, tenantGet, tenantSet } from "./tenantStorage.ts"
import { userGet, userSet } from "./userStorage.ts"

// The tests compare whole key lists and lengths, so a key left by the previous one would fail
// them.
beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

test("a refused storage reads as empty and never throws", () => {
  // Throws at each access, as a browser does when a page merely names a storage it is refused.
  const refused = safeStorage(() => {
    throw new DOMException("denied", "SecurityError")
  })
  expect([refused.set("a", "1"), refused.get("a"), refused.keys()]).toEqual([false, null, []])
})

test("a value from before values had an owner goes to the first user who reads it", () => {
  localStorage.setItem("orvel_setup_completed", "1")
  expect(userGet("orvel_setup_completed", "claire")).toBe("1")
  // Claire's reading made the value hers, so Paul finds none; what he then writes leaves hers as
  // it was.
  expect(userGet("orvel_setup_completed", "paul")).toBeNull()
  userSet("orvel_setup_completed", "paul", "0")
  expect(userGet("orvel_setup_completed", "claire")).toBe("1")
})

test("a firm's values are found again only under the same user and firm", () => {
  setKeyScope({ userId: "claire", tenantId: "cabinet" })
  tenantSet("carnet-rl:1", "Relance")
  setKeyScope({ userId: "claire", tenantId: null })
  // User and firm together make the scope: the same user without a firm does not find the value.
  expect(tenantGet("carnet-rl:1")).toBeNull()
  setKeyScope({ userId: "claire", tenantId: "cabinet" })
  expect(tenantGet("carnet-rl:1")).toBe("Relance")
  tenantSet("carnet-rl:1", "")
  expect(localStorage).toHaveLength(0)
})

test("signing out removes what is the user's from both storages, and leaves what is kept under a name", () => {
  // Both beginnings are cleared from the two storages, so each key is put in both.
  for (const storage of [localStorage, sessionStorage]) {
    storage.setItem("orvel:negociation:1:2:3", "offre")
    storage.setItem("reserves:phase:1", "OPR")
  }
  localStorage.setItem("__orvel_brisal_convs", "{}")
  localStorage.setItem("planning:operation", "1")
  sessionStorage.setItem("__brisal_active_project", "1")
  // Removal goes by exact name or by beginning: `carnet-rl:` inside the first key does not count,
  // and "reserves:operation" does not begin with "reserves:phase:".
  const kept = ["orvel:cabinet:claire:carnet-rl:1", "orvel_conversation_tabs", "reserves:operation"]
  for (const key of kept) localStorage.setItem(key, "1")
  clearLocalConversationState()
  expect(Object.keys(localStorage).sort()).toEqual(kept.sort())
  expect(sessionStorage).toHaveLength(0)
})

test("a request to the serving host carries its proof where there is room for it", () => {
  // Without the cookie there is no token, and the body comes back as it was.
  expect(withCsrf(null)).toBeNull()
  // The cookie's value is decoded when read: "a%2Fb" is sent as "a/b".
  document.cookie = "orvel-csrf-token=a%2Fb"
  expect([null, { name: "x" }, [1, 2], "texte"].map(withCsrf)).toEqual([
    { _csrf: "a/b" },
    { name: "x", _csrf: "a/b" },
    [1, 2],
    "texte",
  ])
  // The name holds "auth", which is enough for removal; the theme's key holds none of the words
  // looked for.
  localStorage.setItem("sb-auth-session", "1")
  localStorage.setItem("__orvel_theme", "dark")
  clearAuthCache()
  expect(Object.keys(localStorage)).toEqual(["__orvel_theme"])
  // The cookie went with the stored keys, so no token is added any more.
  expect(withCsrf(null)).toBeNull()
})
