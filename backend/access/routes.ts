import { z } from "zod"
import { Refusal } from "#backend/http/refusal.ts"
import { get, post, type Route } from "#backend/http/route.ts"

export const routes: Route[] = [
  // What the firm opens to its members whatever the project.
  get("/api/acces/moi", {
    answer: () => ({
      modules: {
        offres: true,
        reunions: true,
        point360: true,
        planning: true,
        financier: true,
        reserves: true,
        journal: true,
      },
      chat: true,
      taches: true,
      creerProjet: true,
    }),
  }),

  // This database holds one firm's work: there is no other firm's space to go to, and none to send files to.
  get("/api/espaces", { answer: () => ({ espaces: [] }) }),
  get("/api/espace", { answer: () => ({ cabinet: null }) }),
  post("/api/espace", {
    body: z.object({ cabinet: z.string().nullable() }),
    answer({ body: { cabinet } }) {
      if (cabinet !== null)
        throw new Refusal(404, "Cet espace de travail ne vous est pas ouvert sur ce poste.")
      return { cabinet }
    },
  }),
  get("/api/stockage/etat", { answer: () => ({ enAttente: 0 }) }),
]
