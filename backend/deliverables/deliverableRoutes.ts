/*
 * Lists a project's deliverables, changes the text of one, and sends its file or a printable page.
 * Handlers get the record named in the path as `owner`, and a null `markdown` on it marks a stored
 * file whose text cannot be edited or turned into a page. A changed text is written again as a
 * Word document, so that record and file are replaced together.
 */
import { z } from "zod"
import { Refusal } from "#backend/http/refusal.ts"
import { get, patch, type Route } from "#backend/http/route.ts"
import { sendFile } from "#backend/http/sendFile.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { type DeliverableRecord, deliverables, toDeliverable } from "./deliverableTable.ts"
import { writeTextFile } from "./publishDraft.ts"

export const deliverableRoutes: Route[] = [
  get("/api/moex/deliverables", {
    query: z.object({
      projectId: z.string(),
      conversationId: z.string().optional(),
      limit: z.coerce.number().int().min(1).default(100),
    }),
    project: ({ query }) => query.projectId,
    answer({ records, project, query: { conversationId, limit } }) {
      // Without a `conversationId` in the query the value is undefined, and the list covers the
      // whole project.
      const selection = { project: project.id, where: { conversationId } }
      const found = records.list(deliverables, { ...selection, descending: true, limit })
      return { data: found.map(toDeliverable) }
    },
  }),

  patch("/api/moex/deliverables/:deliverable", {
    owner: deliverables,
    body: z.object({ content_markdown: z.string() }),
    async answerLater({ records, files, owner, body: { content_markdown: markdown } }) {
      if (owner.markdown === null)
        throw new Refusal(409, "Ce document est un fichier : son texte ne se change pas ici.")
      // Writing the Word document needs an await, so it is done before anything is stored. The
      // function returned below then saves the file and updates the record without a pause between
      // the two.
      const content = await writeTextFile(owner.title, markdown)
      return () => {
        const changes = { markdown, file: files.save(content) }
        // The version is that of the record as it was read before the await, during which another
        // request may have run.
        return toDeliverable(records.update(deliverables, owner.id, changes, { version: owner.version }))
      }
    },
  }),

  get("/api/moex/deliverables/:deliverable/download", {
    owner: deliverables,
    answer({ files, owner }) {
      try {
        return sendFile(files.open(owner.file))
      } catch (error) {
        // Removed by hand or by a cleaning program: the user is told to ask the agent for it again.
        if ((error as NodeJS.ErrnoException).code === "ENOENT") throw new Refusal(404)
        // A failure other than a missing file goes on as it is, so that it does not pass for a
        // removed document.
        throw error
      }
    },
  }),

  get("/api/moex/deliverables/:deliverable/export", {
    owner: deliverables,
    query: z.object({ format: z.string().toLowerCase() }),
    async answerLater({ files, owner, query: { format } }) {
      // The stored file comes first: "docx" on `Note.docx`, or "xlsx" on a workbook, sends the
      // very bytes that were saved. "DOCX" works too, as the query is put in lower case.
      if (owner.file.name.endsWith(`.${format}`)) return sendFile(files.open(owner.file))
      // What is left is a page made from the text. A workbook asked for as "pdf" is refused
      // because it has no text, and a note asked for as "xlsx" because of the format.
      if (owner.markdown === null || !["html", "pdf"].includes(format))
        throw new Refusal(404, NOT_IN_THIS_FORMAT)
      return sendPage(owner, owner.markdown)
    },
  }),
]

/**
 * Declared after the routes that use it, which works because they read it when a request comes,
 * once the module has loaded.
 */
const NOT_IN_THIS_FORMAT = "Ce format n’est pas disponible pour ce livrable."

/** The pages print it where a PDF is asked for. */
async function sendPage({ title }: Stored<DeliverableRecord>, markdown: string): Promise<Response> {
  const { writeHtml } = await import("./writing/writeHtml.ts")
  const { fileNameFrom } = await import("./fileNames.ts")
  const bytes = new TextEncoder().encode(writeHtml(title, markdown))
  return sendFile({ name: fileNameFrom(title, "html"), type: "text/html; charset=utf-8", bytes })
}
