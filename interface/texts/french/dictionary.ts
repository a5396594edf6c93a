import { acp } from "./acp.ts"
import { agent } from "./agent.ts"
import { codex } from "./codex.ts"
import { common } from "./common.ts"
import { conversation } from "./conversation.ts"
import { cron } from "./cron.ts"
import { email } from "./email.ts"
import { fileSelection } from "./fileSelection.ts"
import { gemini } from "./gemini.ts"
import { login } from "./login.ts"
import { mcp } from "./mcp.ts"
import { messages } from "./messages.ts"
import { preview } from "./preview.ts"
import { register } from "./register.ts"
import { settings } from "./settings/settings.ts"
import { starOffice } from "./starOffice.ts"
import { tools } from "./tools.ts"
import { update } from "./update.ts"

export const dictionary = {
  common,
  update,
  login,
  register,
  fileSelection,
  preview,
  conversation,
  settings,
  messages,
  mcp,
  acp,
  codex,
  tools,
  gemini,
  cron,
  email,
  starOffice,
  agent,
}
