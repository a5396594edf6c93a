/*
 * Joins both lists of routes, so that the family loads them with one import.
 */
import type { Route } from "#backend/http/route.ts"
import { deliverableRoutes } from "./deliverableRoutes.ts"
import { deliveryRoutes } from "./deliveryRoutes.ts"

export const routes: Route[] = [...deliverableRoutes, ...deliveryRoutes]
