/*
 * Joins the conversation and message routes into the one list that the family loads.
 */
import type { Route } from "#backend/http/route.ts"
import { conversationRoutes } from "./conversationRoutes.ts"
import { messageRoutes } from "./messageRoutes.ts"

export const routes: Route[] = [...conversationRoutes, ...messageRoutes]
