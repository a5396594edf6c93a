/*
 * Nests the shared providers around the screens, authentication outermost and conversation tabs
 * innermost. The order counts: a provider can read the contexts around it, not those it contains.
 */
import type { ReactNode } from "react"
import { AuthProvider } from "../authentication/AuthProvider.tsx"
import { PreviewProvider } from "../preview/PreviewProvider.tsx"
import { ConversationTabsProvider } from "../tabs/ConversationTabsProvider.tsx"
import { ThemeProvider } from "../theme/ThemeProvider.tsx"

/** What every screen reaches, whatever its route. */
export function AppProviders({ children }: { children: ReactNode }) {
  return (
    <AuthProvider>
      <ThemeProvider>
        <PreviewProvider>
          <ConversationTabsProvider>{children}</ConversationTabsProvider>
        </PreviewProvider>
      </ThemeProvider>
    </AuthProvider>
  )
}
