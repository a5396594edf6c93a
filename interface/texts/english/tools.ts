/**
 * Names and describes the tools in English, each with a `displayName` and a `description`, after
 * the labels for file changes. Tools of a tool server share one generic pair, filled in with
 * `{{toolName}}`.
 */
export const tools = {
  unknownFile: "Unknown file",
  newFile: "New file",
  deletedFile: "Deleted file",
  modified: "Changed",
  fileChanges: "File changes",
  shell: {
    displayName: "Command",
    description: "Runs a command on this computer",
  },
  fileOps: {
    displayName: "Files",
    description: "Reads and writes files",
  },
  webSearch: {
    displayName: "Web search",
    description: "Looks for information on the web",
  },
  mcp: {
    generic: {
      displayName: "{{toolName}} tool",
      description: "Uses the {{toolName}} tool of a tool server",
    },
  },
  unknown: {
    displayName: "Unknown tool",
    description: "The application does not know this tool",
  },
}
