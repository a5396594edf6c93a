/**
 * Describes assistants and lists the one that ships with the app. The entry holds what identifies
 * it, an id, an avatar and names by language, beside its rule files, default skills, descriptions
 * and sample prompts. Code that needs to name the assistant of a conversation searches the list by
 * id, so ids must stay unique and stable: the search takes the first match, and looks here before
 * the user's own assistants.
 */
export interface Assistant {
  id: string
  name?: string
  nameI18n?: Record<string, string>
  avatar?: string
  enabledSkills?: string[]
}

/**
 * Makes avatar and nameI18n, optional on Assistant, mandatory.
 */
export interface BuiltinAssistant extends Assistant {
  avatar: string
  presetAgentType: string
  /** Where the agent finds the rules of the assistant, and under which name in each language. */
  resourceDir: string
  /**
   * File name by language, under resourceDir. Both languages share one file here, so an edit to it
   * changes both.
   */
  ruleFiles: Record<string, string>
  defaultEnabledSkills: string[]
  nameI18n: Record<string, string>
  descriptionI18n: Record<string, string>
  promptsI18n: Record<string, string[]>
}

/**
 * Serves both en-US and fr-FR, so an edit shows in both; zh-CN and ru-RU take the shorter text.
 */
const DESCRIPTION =
  "Copilote du suivi d’exécution (MOEx) : analyse des offres, visas de plans, fiches de non-conformité et de visa, comptes rendus de chantier, ordres de service, courriers, PV, DOE, suivi financier, planning et interfaces entre lots, avec des documents Word, Excel, PowerPoint et PDF."
const SHORT_DESCRIPTION =
  "Copilote du suivi d’exécution (MOEx) : offres, visas, non-conformités, comptes rendus, courriers, finances et planning, en Word, Excel, PowerPoint et PDF."

/**
 * One array shared by en-US and fr-FR; the other two languages have no entry in promptsI18n.
 */
const PROMPTS = [
  "Compare les offres reçues pour le lot Plomberie au CCTP et produis un comparatif Excel classé, avec une recommandation.",
  "Rédige une fiche de non-conformité pour une fuite constatée sur le collecteur d’eaux usées du sous-sol et génère le fichier Word.",
  "Établis le compte rendu de la réunion de chantier n° 12 à partir des points abordés et exporte-le en Word.",
]

export const BUILTIN_ASSISTANTS: readonly BuiltinAssistant[] = [
  {
    id: "moex",
    avatar: "🏗️",
    presetAgentType: "orvel",
    resourceDir: "src/process/resources/assistant/moex",
    ruleFiles: { "en-US": "moex.md", "fr-FR": "moex.md" },
    defaultEnabledSkills: [
      "analyse-offres",
      "cr-reunion",
      "courrier-formel",
      "email-btp",
      "fiche-nc",
      "fiche-visa",
      "ordre-service",
      "opr-reserves",
      "pv-reception",
      "pv-essais",
      "doe",
      "suivi-financier",
      "avis-technique",
      "memoire-projet",
      "plan-reader",
      "visa-plan",
      "synthese-plan",
      "skill-interface-lots",
      "skill-reglementaire",
      "xlsx-btp",
      "docx-btp",
      "pptx-btp",
      "pdf-btp",
      "planning-btp",
      "officecli-xlsx",
      "officecli-docx",
      "officecli-pptx",
      "pdf",
    ],
    nameI18n: { "en-US": "Orvel", "fr-FR": "Orvel", "zh-CN": "Orvel", "ru-RU": "Orvel" },
    descriptionI18n: {
      "en-US": DESCRIPTION,
      "fr-FR": DESCRIPTION,
      "zh-CN": SHORT_DESCRIPTION,
      "ru-RU": SHORT_DESCRIPTION,
    },
    promptsI18n: { "en-US": PROMPTS, "fr-FR": PROMPTS },
  },
]
