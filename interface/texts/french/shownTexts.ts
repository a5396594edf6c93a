import { common } from "./common.ts"
import { conversation } from "./conversation.ts"
import { email } from "./email.ts"
import { fileSelection } from "./fileSelection.ts"
import { login } from "./login.ts"
import { messages } from "./messages.ts"
import { preview } from "./preview.ts"
import { register } from "./register.ts"
import { about, links } from "./settings/about.ts"
import { account } from "./settings/account.ts"
import { appearance } from "./settings/appearance.ts"
import { legal } from "./settings/legal.ts"
import { modelAccess } from "./settings/modelAccess.ts"
import { preferences } from "./settings/preferences.ts"

/** What the screens of today show: the page starts with these texts, and with no other. */
export const shownTexts = {
  common,
  login,
  register,
  fileSelection,
  preview,
  conversation,
  settings: { ...modelAccess, ...preferences, account, legal, ...appearance, ...about, ...links },
  messages,
  email,
}
