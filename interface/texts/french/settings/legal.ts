/** The terms of use, as the settings and the re-consent window show them. */
export const legal = {
  tabTitle: "CGU",
  pageTitle: "Conditions Générales d'Utilisation",
  editor: {
    title: "Éditeur",
    company: "Raison sociale",
    companyValue: "Orvel",
    siret: "Immatriculation",
    siretValue: "communiquée sur demande à l’adresse de contact",
    headquarters: "Siège social",
    headquartersValue: "France",
    publisher: "Responsable de la publication",
    publisherValue: "la direction d’Orvel",
    host: "Hébergeur",
    hostValue: "sous-traitants listés dans la politique de confidentialité",
    contact: "Contact",
    dpo: "DPO",
    dpia: "L’analyse d’impact relative à la protection des données est disponible sur demande à {{email}}.",
  },
  s1: {
    title: "1. Objet",
    body: "Orvel assiste les professionnels de la maîtrise d’œuvre et du suivi de chantier : lecture des pièces, comptes rendus, finances, planning, réserves et courriers. Les présentes conditions fixent les règles d’utilisation de l’application et des services en ligne qui l’accompagnent. Utiliser Orvel vaut acceptation de ces conditions.",
  },
  s2: {
    title: "2. Avertissement IA",
    body1:
      "Les documents, analyses et réponses produits par l’assistant sont générés par une intelligence artificielle. Ils peuvent comporter des erreurs, des oublis ou des références inexactes.",
    body2:
      "Ils constituent une aide à la décision et ne remplacent ni le jugement d’un professionnel qualifié, ni les vérifications prévues par les règles de l’art, les normes et vos contrats. Relisez et validez chaque document avant de le diffuser.",
  },
  s3: {
    title: "3. Traitement des données",
    body1:
      "Vos projets et vos documents restent enregistrés sur votre ordinateur. Pour répondre à vos demandes, l’assistant transmet les extraits nécessaires à un service d’analyse, par une connexion chiffrée.",
    body2:
      "Les données confiées aux services en ligne sont cloisonnées par organisation et hébergées chez des sous-traitants conformes au RGPD, dont la liste figure dans la politique de confidentialité.",
  },
  s4: {
    title: "4. Limitation de responsabilité",
    body: "Orvel est tenu à une obligation de moyens. L’éditeur ne répond pas des décisions prises sur la foi d’un document qui n’a pas été vérifié, ni des conséquences d’une utilisation contraire aux présentes conditions. Vous restez responsable des documents que vous signez et diffusez.",
  },
  s5: {
    title: "5. Propriété intellectuelle",
    body: "Vos documents et ceux que vous produisez avec Orvel vous appartiennent. L’application, sa marque et ses contenus restent la propriété de l’éditeur ; leur copie ou leur mise à disposition de tiers demande son accord écrit.",
  },
  s6: {
    title: "6. Données personnelles (RGPD)",
    body: "Vous disposez d’un droit d’accès, de rectification, d’effacement, de limitation, d’opposition et de portabilité sur vos données personnelles. Pour l’exercer, écrivez à notre délégué à la protection des données :",
  },
  footer: "Orvel — conditions générales, version {{version}}, mises à jour le {{date}}",
  reconsent: {
    title: "Mise à jour des CGU",
    description:
      "Les conditions générales d'utilisation ont été mises à jour (version {{version}}). Veuillez les consulter et accepter pour continuer.",
    readLink: "Lire les CGU",
    accept: "J'accepte les nouvelles CGU",
  },
} as const
