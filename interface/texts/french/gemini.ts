/** The choice of the model by its modes. */
export const gemini = {
  mode: {
    autoGemini3Desc: "Orvel choisit selon la demande : Gemini 3 Pro ou Gemini 3 Flash",
    autoGemini25Desc: "Orvel choisit selon la demande : Gemini 2.5 Pro ou Gemini 2.5 Flash",
    manualDesc: "Choisir le modèle soi-même",
  },
} as const
