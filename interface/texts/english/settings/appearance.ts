/**
 * English wording for theme and display size, with short names for sections such as tools,
 * channels and web access.
 */
export const appearance = {
  theme: "Theme",
  fontSize: "Display size",
  fontSizeDescription: "Makes the whole interface larger or smaller.",
  fontSizeReset: "Reset",
  lightMode: "Light",
  darkMode: "Dark",
  agent: "Agent",
  tools: "Tools",
  email: "Email",
  capabilitiesTab: {
    tools: "Tools",
  },
  webui: "Web access",
  installed: "Installed",
  builtin: "Built in",
  channels: "Channels",
}
