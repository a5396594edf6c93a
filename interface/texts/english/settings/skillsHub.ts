/**
 * English texts about skills; they sit in an inner `skillsHub`, one level below `title`, which
 * reads "Settings".
 */
export const skillsHub = {
  title: "Settings",
  skillsHub: {
    title: "Skills",
    description: "Manage the skills of all your agents in one place.",
    manageInHub: "Manage skills",
    recommend: "Suggest skills",
    recommendSuccess: "Suggested skills: {{count}}",
    noRecommendations: "No skills to suggest",
    exportAlreadyExists: "The chosen folder already holds this skill",
  },
}
