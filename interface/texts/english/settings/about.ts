/**
 * English texts in two groups: the application's description with its help and feedback entries,
 * then the contact, website and update links.
 */
export const about = {
  appDescription:
    "MOEx, the intelligent construction-management assistant — specs, pricing schedules, estimates and site follow-up",
  helpDocumentation: "Help",
  updateLog: "What’s new",
  feedback: "Give feedback",
  bugReport: "Bug Report",
}

export const links = {
  contactMe: "Contact us",
  officialWebsite: "Official Website",
  checkForUpdates: "Check for updates",
  includePrereleaseUpdates: "Offer trial versions too",
}
