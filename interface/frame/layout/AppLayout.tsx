import { lazy, Suspense, type ReactNode } from "react"
import { useLocation } from "react-router"
import { ProjectNavigationBar } from "../projectBar/ProjectNavigationBar.tsx"
import { firstPageShown } from "../routes/firstPage.ts"
import { FrameWindow } from "./FrameWindow.tsx"
import { NavigationHistoryProvider } from "./NavigationHistoryProvider.tsx"
import { TermsReconsent } from "./TermsReconsent.tsx"
import { useCustomStyles } from "./useCustomStyles.ts"
import { useIdentityPalette } from "./useIdentityPalette.ts"
import "./controls.css"
import "./frame.css"

const BackgroundWork = lazy(async () => {
  await firstPageShown
  return import("../background/BackgroundWork.tsx")
})

/** What stands around every page of the signed-in area, for as long as the user is there. */
export function AppLayout({ sider }: { sider: ReactNode }) {
  const { pathname, search } = useLocation()
  useIdentityPalette()
  useCustomStyles()
  const isSetup = pathname === "/demarrage"
  // During the setup there is nowhere else to go; a page in a second window is there for itself.
  const isPageAlone = isSetup || new URLSearchParams(search).get("seul") === "1"
  return (
    <NavigationHistoryProvider>
      {isPageAlone ? (
        <main className="layout-content">
          <ProjectNavigationBar menuTarget={null} />
        </main>
      ) : (
        <FrameWindow sider={sider} />
      )}
      <Suspense>
        <BackgroundWork />
        {!isSetup && <TermsReconsent />}
      </Suspense>
    </NavigationHistoryProvider>
  )
}
