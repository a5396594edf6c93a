/*
 * Maps the addresses of the window to pages, by way of a hash router. The sign-in and registration
 * pages stand outside the protected layout and lead to the projects once the user is signed in;
 * the pages and redirects built from PAGES and REDIRECTS stand inside it, so its checks come
 * before any of them. Each page has its own error boundary within an outer one, and a shared
 * Suspense shows the spinner while code is fetched. The guide sits beside the routes, so a change
 * of page does not remount it.
 */
import { lazy, Suspense, type ReactNode } from "react"
import { HashRouter, Navigate, Route, Routes } from "react-router"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"
import { MyProjectsPage } from "../myProjects/MyProjectsPage.tsx"
import { PARTS } from "../parts.ts"
import { ComingSoonPage } from "./ComingSoonPage.tsx"
import { ErrorBoundary } from "./ErrorBoundary.tsx"
import { FullPageSpinner } from "./FullPageSpinner.tsx"
import { KitZone, LatePart } from "./KitZone.tsx"
import { PAGES } from "./pages.tsx"
import { ProtectedLayout } from "./ProtectedLayout.tsx"
import { REDIRECTS } from "./redirects.ts"
import { ParametresRedirect, RouteRedirect } from "./RouteRedirect.tsx"

/**
 * The code is fetched when the page is first rendered; with a signed-in user both routes give a
 * redirect instead and do not ask for it.
 */
const SignInPage = lazy(() => import("#interface/foundation/authentication/SignInPage.tsx"))
const RegistrationPage = lazy(() => import("#interface/foundation/authentication/RegistrationPage.tsx"))

/** One boundary a route: the failure of a page does not stay when another takes its place. */
function routeElement(path: string, page: ReactNode) {
  // The key is the pattern of the route, not the address: going from /conversation/a to
  // /conversation/b keeps the same boundary and page mounted.
  return <ErrorBoundary key={path}>{page}</ErrorBoundary>
}

/** `layout` stands around every page of the signed-in area. */
export function AppRoutes({ layout }: { layout: ReactNode }) {
  const { status, user } = useAuth()
  // "checking" counts as not signed in here: /login shows its form meanwhile, and gives way to
  // `home` as soon as the status becomes "authenticated".
  const signedIn = status === "authenticated"
  // The guide may be absent from PARTS, hence the test before it is rendered. It is keyed by user
  // id, so another user starts with a fresh one.
  const { BrisalGuide } = PARTS
  // `replace` keeps the address left behind out of the history; otherwise Back would return to it
  // and be redirected again.
  const home = <Navigate to="/projets" replace />
  return (
    <ErrorBoundary>
      <HashRouter>
        <Suspense fallback={<FullPageSpinner />}>
          <Routes>
            <Route
              path="/login"
              element={
                signedIn
                  ? home
                  : routeElement(
                      "/login",
                      <KitZone>
                        <SignInPage />
                      </KitZone>,
                    )
              }
            />
            <Route
              path="/register"
              element={
                signedIn
                  ? home
                  : routeElement(
                      "/register",
                      <KitZone>
                        <RegistrationPage />
                      </KitZone>,
                    )
              }
            />
            <Route element={<ProtectedLayout layout={layout} />}>
              <Route path="/projets" element={routeElement("/projets", <MyProjectsPage />)} />
              {PAGES.map((route) => (
                <Route
                  key={route.path}
                  path={route.path}
                  element={routeElement(
                    route.path,
                    "page" in route ? (
                      <KitZone>
                        <route.page />
                      </KitZone>
                    ) : (
                      <ComingSoonPage title={route.bientot} />
                    ),
                  )}
                />
              ))}
              {Object.entries(REDIRECTS).map(([path, to]) => (
                <Route key={path} path={path} element={<RouteRedirect to={to} />} />
              ))}
              <Route path="/parametres" element={<ParametresRedirect />} />
            </Route>
            <Route path="*" element={signedIn ? home : <Navigate to="/login" replace />} />
          </Routes>
        </Suspense>
        {signedIn && BrisalGuide && (
          <LatePart key={user?.id}>
            <BrisalGuide />
          </LatePart>
        )}
      </HashRouter>
    </ErrorBoundary>
  )
}
