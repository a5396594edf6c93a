import type { ComponentType } from "react"

export interface ConversationHistoryProps {
  collapsed: boolean
  tooltipEnabled: boolean
  onSessionClick?: () => void
  batchMode: boolean
  onBatchModeChange(batchMode: boolean): void
}

export interface ConversationSearchButtonProps {
  collapsed: boolean
  onConversationSelect(): void
}

export interface SettingsSiderProps {
  collapsed: boolean
  tooltipEnabled: boolean
}

interface FrameParts {
  ConversationHistory?: ComponentType<ConversationHistoryProps>
  ConversationSearchButton?: ComponentType<ConversationSearchButtonProps>
  SettingsSider?: ComponentType<SettingsSiderProps>
  /** The help assistant, over every signed-in page. */
  BrisalGuide?: ComponentType
}

/**
 * What the frame shows of other subjects, one line each, fetched when first shown:
 *
 *     SettingsSider: lazy(() => import("#interface/settings/SettingsSider.tsx")),
 */
export const PARTS: FrameParts = {}
