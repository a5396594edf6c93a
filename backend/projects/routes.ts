/*
 * Joins the project, operation and board routes into the one list that the family loads.
 */
import type { Route } from "#backend/http/route.ts"
import { boardRoutes } from "./boardRoutes.ts"
import { moexProjectRoutes } from "./moexProjectRoutes.ts"
import { operationRoutes } from "./operationRoutes.ts"

export const routes: Route[] = [...moexProjectRoutes, ...operationRoutes, ...boardRoutes]
