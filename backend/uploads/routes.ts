import { randomUUID } from "node:crypto"
import { mkdirSync } from "node:fs"
import { extname, join } from "node:path"
import { z } from "zod"
import { fileNameFrom } from "#backend/deliverables/fileNames.ts"
import { formFile } from "#backend/http/bodyFields.ts"
import { post, type Route } from "#backend/http/route.ts"

const MAX_BYTES = 200 * 1024 * 1024

export const routes: Route[] = [
  /** Gives a file that lies nowhere on the disk a place there: the agent reaches attached files by their paths. */
  post("/api/upload", {
    project: null,
    body: z.object({ file: formFile }),
    maxBytes: MAX_BYTES,
    async answerLater({ files, body: { file }, environment }) {
      // Its own folder: two files may have one name.
      const folder = join(environment.ORVEL_BOITE_NOIRE!, "fichiers-joints", randomUUID())
      mkdirSync(folder, { recursive: true, mode: 0o700 })
      const path = join(folder, fileNameFrom(file.name, extensionOf(file.name)))
      await files.copyTo(file, path)
      return { success: true, data: { path } }
    },
  }),
]

function extensionOf(name: string): string {
  return /^\.([a-z0-9]{1,12})$/i.exec(extname(name))?.[1] ?? "bin"
}
