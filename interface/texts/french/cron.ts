/** The scheduled tasks. */
export const cron = {
  taskCount: "Tâches planifiées : {{count}}",
  lastRun: "Dernière exécution",
  lastError: "Dernière erreur",
  message: "Message",
  goToConversation: "Voir la discussion",
  "message.badge": "Planifiée",
  allScheduledTasks: "Toutes les tâches planifiées",
  actions: {
    goTo: "Voir la discussion",
    pause: "Mettre en pause",
    resume: "Reprendre",
    delete: "Supprimer",
  },
  detail: {
    description: "Description",
    agent: "Agent",
  },
  notification: {
    taskComplete: "Tâche terminée",
    scheduledTask: "Tâche planifiée",
    scheduledTaskComplete: "La tâche « {{title}} » est terminée",
    taskDone: "Le résultat vous attend dans la discussion.",
  },
  page: {
    scheduleHint: "La tâche s’exécute tant qu’Orvel est ouvert.",
    form: {
      cronExpr: "Expression cron",
      cronExprRequired: "Indiquez une expression cron",
      scheduleDesc: "Fréquence en clair",
      scheduleDescRequired: "Indiquez la fréquence",
      scheduleDescPlaceholder: "Par exemple : chaque lundi à 8 h",
      newConversationHint: "Chaque exécution ouvre une nouvelle discussion.",
      existingConversationHint: "Les exécutions s’ajoutent à la même discussion.",
      workspaceHint: "Dossier où l’agent lit et écrit les fichiers.",
      clearFolder: "Retirer le dossier",
    },
  },
  error: {
    alreadyExists: "La tâche « {{name}} » existe déjà ({{id}})",
    missedJob: "Tâche manquée : {{name}}\nPrévue à : {{time}}\nOrvel n’était pas ouvert à ce moment.",
    jobNotFound: "Tâche introuvable ({{id}})",
    conversationNotFound: "La discussion de cette tâche est introuvable",
    scheduledTimePassed: "L’heure prévue est déjà passée",
    conversationBusy: "La discussion est occupée (essais : {{count}})",
  },
} as const
