/**
 * English descriptions of two automatic Gemini modes and the manual choice.
 */
export const gemini = {
  mode: {
    autoGemini3Desc: "Orvel chooses by the request: Gemini 3 Pro or Gemini 3 Flash",
    autoGemini25Desc: "Orvel chooses by the request: Gemini 2.5 Pro or Gemini 2.5 Flash",
    manualDesc: "Choose the model yourself",
  },
}
