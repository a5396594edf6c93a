/** The mailbox connections of the settings. */
export const email = {
  title: "Comptes e-mail",
  subtitle:
    "Gmail pour Courrier et Gmail pour l’agent se connectent séparément. Autorisez l’agent à chercher et lire vos mails et à préparer des brouillons. L’envoi reste soumis à votre confirmation.",
  connectGmail: "Connecter Gmail pour Courrier",
  connectOutlook: "Connecter Outlook",
  connectSuccess: "Compte {{provider}} {{address}} connecté.",
  disconnect: "Déconnecter",
  disconnected: "Compte déconnecté.",
  disconnectConfirmTitle: "Déconnecter ce compte ?",
  disconnectConfirmBody:
    "Cette connexion à {{address}} sera supprimée de cet appareil. Vos autres connexions restent disponibles. Pour révoquer l’accès côté fournisseur, utilisez les paramètres de votre compte Google ou Microsoft.",
  empty:
    "Aucun compte e-mail connecté pour l'instant. Cliquez sur « Connecter Gmail » ou « Connecter Outlook » ci-dessus.",
  lastRefreshed: "Dernier rafraîchissement du jeton : {{when}}",
  connectedOn: "Connecté le {{when}}",
  loadFailed: "Échec du chargement des comptes",
  connectFailed: "Échec de la connexion {{provider}}",
  disconnectFailed: "Échec de la déconnexion",
  connectGmailAgent: "Connecter Gmail pour l’agent",
} as const
