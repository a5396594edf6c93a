/*
 * Joins the profile and firm identity routes into one list.
 */
import type { Route } from "#backend/http/route.ts"
import { firmIdentityRoutes } from "./firmIdentityRoutes.ts"
import { profileRoutes } from "./profileRoutes.ts"

export const routes: Route[] = [...profileRoutes, ...firmIdentityRoutes]
