import { ConversationHistoryProvider } from "../../conversation/history/ConversationHistoryProvider.tsx"
import { AppLayout } from "../../frame/layout/AppLayout.tsx"
import { AppRoutes } from "../../frame/routes/AppRoutes.tsx"
import { AppSider } from "../../frame/sider/AppSider.tsx"
import { useAuth } from "../authentication/AuthProvider.tsx"

/** Nothing shows before it is known who is there: no screen appears only to give way to another. */
export function RootContent() {
  const { ready } = useAuth()
  return (
    ready && (
      <AppRoutes
        layout={
          <ConversationHistoryProvider>
            <AppLayout sider={<AppSider />} />
          </ConversationHistoryProvider>
        }
      />
    )
  )
}
