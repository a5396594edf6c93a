/** The sign-up page, and the banner that asks a new user to confirm the address. */
export const register = {
  pageTitle: "Orvel - Inscription",
  title: "Créer un compte",
  subtitle: "Inscrivez-vous pour accéder à votre assistant",
  email: "E-mail",
  emailPlaceholder: "prenom.nom@exemple.fr",
  passwordPlaceholder: "8 caractères min. (minuscule, majuscule, chiffre, spécial)",
  confirmPassword: "Confirmer le mot de passe",
  confirmPasswordPlaceholder: "Saisissez à nouveau le mot de passe",
  submit: "Créer le compte",
  submitting: "Création en cours...",
  success: "Compte créé",
  haveAccount: "Vous avez déjà un compte ? Se connecter",
  pendingBanner:
    "Votre compte est en attente de validation par un administrateur. Vous pourrez envoyer des messages une fois approuvé.",
  verifyEmailBanner:
    "Confirmez votre adresse e-mail pour continuer. Nous avons envoyé un lien dans votre boîte mail.",
  resendVerification: "Renvoyer l'e-mail",
  resendVerificationSent: "E-mail de vérification envoyé.",
  errors: {
    empty: "Veuillez saisir un e-mail et un mot de passe",
    emailInvalid: "Veuillez saisir une adresse e-mail valide",
    passwordTooShort: "Le mot de passe doit contenir au moins 8 caractères",
    passwordWeak:
      "Le mot de passe doit contenir au moins 8 caractères, dont une minuscule, une majuscule, un chiffre et un caractère spécial",
    passwordMismatch: "Les mots de passe ne correspondent pas",
    usernameTaken: "Ce nom d’utilisateur est déjà pris",
    emailTaken: "Cet e-mail est déjà enregistré",
    tooManyAttempts: "Trop de tentatives, veuillez réessayer plus tard",
    networkError: "Échec de la connexion, veuillez réessayer",
    unknown: "Échec de l'inscription, veuillez réessayer",
    codeEmpty: "Saisissez le code reçu par email.",
  },
  codeSent: "Un code de confirmation vient de vous être envoyé par email.",
  codeLabel: "Code de confirmation",
  codeHint:
    "Relevez votre email ({{email}}) depuis n'importe quel appareil, puis saisissez le code — ou collez le lien reçu.",
  codePlaceholder: "Code reçu par email (ou lien collé)",
  confirmCode: "Confirmer mon adresse",
  confirming: "Vérification…",
} as const
