import { join } from "node:path"

/** Serves the interface from its sources: a change shows at once. */
export async function servePages(root: string, port: number): Promise<void> {
  const { createServer } = await import("vite")
  const server = await createServer({
    configFile: join(root, "interface", "vite.config.ts"),
    // The port is part of what the browser keeps the pages' data under: it never changes.
    server: { host: "127.0.0.1", port, strictPort: true, fs: { allow: [root] } },
  })
  await server.listen()
}
