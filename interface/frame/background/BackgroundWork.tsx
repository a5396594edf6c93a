import { useEffect } from "react"
import { useMultiAgentNotice } from "#interface/conversation/agents/useMultiAgentNotice.ts"
import { hasDesktopBridge } from "#interface/foundation/bridge/desktopApi.ts"
import { ShowOpenResponder } from "../dialogs/ShowOpenResponder.tsx"
import { preloadKit } from "../routes/KitZone.tsx"
import { useDepositSync, useFinancialMailScan, useMailScan, useScheduledTaskTick } from "./backgroundCalls.ts"
import { useHostLog } from "./useHostLog.ts"
import { usePullToRefresh } from "./usePullToRefresh.ts"

/** What goes on behind the pages while somebody is signed in. */
export default function BackgroundWork() {
  useScheduledTaskTick()
  useFinancialMailScan()
  useMailScan()
  useDepositSync()
  useMultiAgentNotice()
  useHostLog()
  usePullToRefresh()
  useEffect(preloadKit, [])
  // The desktop process has the system's own picker.
  return hasDesktopBridge() ? null : <ShowOpenResponder />
}
