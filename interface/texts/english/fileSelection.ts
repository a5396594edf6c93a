/**
 * English labels and prompts for choosing a file or directory.
 */
export const fileSelection = {
  selectFile: "Select File",
  selectDirectory: "Select Directory",
  pleaseSelectFile: "Please select a file",
  pleaseSelectDirectory: "Please select a directory",
}
