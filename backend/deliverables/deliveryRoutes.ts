import { z } from "zod"
import type { DeliveryManifest } from "#common/deliverables/deliverable.ts"
import { isSecret } from "#backend/http/origins.ts"
import { Refusal } from "#backend/http/refusal.ts"
import { get, post, type Route } from "#backend/http/route.ts"
import { deliverables } from "./deliverableTable.ts"

/** The desktop process reads what to write into the user's folder, then tells what it wrote. */
export const deliveryRoutes: Route[] = [
  get("/api/moex/deliverables/:deliverable/livraison", {
    owner: deliverables,
    query: z.object({ projectId: z.string() }),
    answer({ owner, query }): DeliveryManifest {
      if (owner.projectId !== query.projectId) throw new Refusal(404)
      const { file, isPublishable, status } = owner
      return {
        etat: isPublishable ? "publishable" : status,
        nom: file.name,
        octets: file.size,
        sha256: file.sha256,
      }
    },
  }),

  post("/api/moex/deliverables/:deliverable/livraison", {
    owner: deliverables,
    // It tells what was done on the user's computer, and changes nothing of the project.
    onlyReads: true,
    body: z.object({
      projectId: z.string(),
      sha256: z.string(),
      octets: z.number(),
      chemin: z.string().min(1),
    }),
    answer({ records, environment, request, owner, body }) {
      // A page holds the user's token too: it could vouch for a file that was never written.
      if (!isSecret(request.headers.get("x-orvel-shell"), environment.ORVEL_SHELL_SECRET))
        throw new Refusal(403)
      const { projectId, sha256, octets, chemin } = body
      if (owner.projectId !== projectId) throw new Refusal(404)
      if (owner.file.sha256 !== sha256 || owner.file.size !== octets) throw new Refusal(409)
      records.update(deliverables, owner.id, { delivery: { chemin, sha256, octets } })
    },
  }),
]
