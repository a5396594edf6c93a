import { about, links } from "./about.ts"
import { account } from "./account.ts"
import { agentManagement } from "./agentManagement.ts"
import { appearance } from "./appearance.ts"
import { assistants } from "./assistants.ts"
import { botChannels } from "./botChannels.ts"
import { channels } from "./channels.ts"
import { cssThemes } from "./cssThemes.ts"
import { customAgents } from "./customAgents.ts"
import { legal } from "./legal.ts"
import { modelAccess } from "./modelAccess.ts"
import { modelPlatforms } from "./modelPlatforms.ts"
import { preferences } from "./preferences.ts"
import { problemReport } from "./problemReport.ts"
import { serviceChecks } from "./serviceChecks.ts"
import { settingsPages } from "./settingsPages.ts"
import { skillsHub } from "./skillsHub.ts"
import { toolServers } from "./toolServers.ts"
import { webAccess } from "./webAccess.ts"

export const settings = {
  ...skillsHub,
  ...modelAccess,
  ...assistants,
  ...cssThemes,
  ...preferences,
  account,
  legal,
  ...modelPlatforms,
  ...appearance,
  ...webAccess,
  ...channels,
  ...toolServers,
  ...about,
  ...problemReport,
  ...links,
  ...customAgents,
  ...serviceChecks,
  ...botChannels,
  ...agentManagement,
  ...settingsPages,
}
