import { lazy, type ComponentType } from "react"
import type { ConversationHistoryProps } from "#interface/conversation/history/list/ConversationHistory.tsx"
import type { ConversationSearchButtonProps } from "#interface/conversation/history/search/ConversationSearchButton.tsx"

export interface SettingsSiderProps {
  collapsed: boolean
  tooltipEnabled: boolean
}

interface FrameParts {
  ConversationHistory: ComponentType<ConversationHistoryProps>
  ConversationSearchButton: ComponentType<ConversationSearchButtonProps>
  SettingsSider?: ComponentType<SettingsSiderProps>
  /** The help assistant, over every signed-in page. */
  BrisalGuide?: ComponentType
}

/**
 * What the frame shows of other subjects, one line each, fetched when first shown:
 *
 *     SettingsSider: lazy(() => import("#interface/settings/SettingsSider.tsx")),
 */
export const PARTS: FrameParts = {
  ConversationHistory: lazy(() => import("#interface/conversation/history/list/ConversationHistory.tsx")),
  ConversationSearchButton: lazy(
    () => import("#interface/conversation/history/search/ConversationSearchButton.tsx"),
  ),
}
