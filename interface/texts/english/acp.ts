/**
 * English texts for an agent's sign-in failures, input box and configuration; `{{backend}}` and
 * `{{error}}` are placeholders to keep as spelled.
 */
export const acp = {
  auth: {
    failed:
      "Signing in to {{backend}} failed.\n\n{{error}}\n\nCheck your account in the settings, then try again.",
    console_error: "Agent authentication failed",
    failed_confirm: "Signing in to {{backend}} failed.\n\n{{error}}\n\nOpen the settings now?",
  },
  sendbox: {
    placeholder: "Write to the agent…",
  },
  config: {
    reasoning_effort: "Reasoning effort",
    default: "Default",
  },
}
