/**
 * Fixed keys of the page's local storage. Signing out in a browser removes every key whose name holds "auth", "csrf" or
 * "token": nothing meant to stay may be named so.
 */
export const STORAGE_KEYS = {
  WORKSPACE_TREE_COLLAPSE: "orvel_workspace_collapse_state",
  WORKSPACE_PANEL_COLLAPSE: "orvel_workspace_panel_collapsed",
  CONVERSATION_TABS: "orvel_conversation_tabs",
  // Of each user: read and written through userGet and userSet.
  CGU_ACCEPTED_AT: "orvel_cgu_accepted_at",
  CGU_ACCEPTED_VERSION: "orvel_cgu_accepted_version",
  CGU_PROOF_VERSION: "orvel_cgu_proof_version",
} as const

// index.html reads these two before the first paint.
export const THEME_MIRROR_KEY = "__orvel_theme"
export const COLOUR_SCHEME_MIRROR_KEY = "__orvel_colorScheme"

export const PREVIEW_TABS_KEY = "orvel_preview_tabs"
export const PREVIEW_ACTIVE_TAB_KEY = "orvel_preview_active_tab_id"
export const OLD_PREVIEW_STATE_KEY = "orvel_preview_state"

export const LOCAL_CONVERSATIONS_KEY = "__orvel_brisal_convs"
export const WORKING_FOLDERS_KEY = "__orvel_working_folders"
/** When each workspace was last used. */
export const WORKSPACE_TIMES_KEY = "orvel_workspace_update_time"
export const RECENT_KEYWORDS_KEY = "conversation.historySearch.recentKeywords"

// Session storage.
/** What was being written when the page left. */
export const DRAFTS_KEY = "orvel:brouillons"
export const ACTIVE_PROJECT_KEY = "__brisal_active_project"
export const RECENT_PROJECTS_KEY = "orvel:projets-recents-session"
/** Followed by the conversation's id. */
export const QUEUED_COMMANDS_KEY_BEGINNING = "conversation-command-queue/"
export const FIRST_MESSAGE_KEY_BEGINNING = "gemini_initial_message_"
/** Where the user was before the settings. */
export const LAST_NON_SETTINGS_PATH_KEY = "orvel:last-non-settings-path"
