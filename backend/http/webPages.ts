import { serveStatic } from "@hono/node-server/serve-static"
import type { Hono } from "hono"

/** In a browser, the service hands out the pages too: they then share its origin. */
export function serveWebPages(application: Hono, folder: string): void {
  const pages = serveStatic({ root: folder })
  application.get("*", (context, next) =>
    context.req.path.startsWith("/api/") ? next() : pages(context, next),
  )
}
