/**
 * English wording for choosing, writing, editing and deleting CSS themes. The messages for
 * applying and removing one are here too; `{{name}}` stands for the theme's name.
 */
export const cssThemes = {
  cssSettings: "CSS themes",
  cssTheme: {
    selectOrCustomize: "Choose a theme or write your own",
    addManually: "Write a theme",
    default: "Default",
    addToPreset: "Add to the themes",
    editTheme: "Edit the theme",
    previewCover: "Preview picture",
    name: "Name",
    namePlaceholder: "Theme name",
    cssCode: "CSS code",
    applied: "Theme “{{name}}” applied",
    applyFailed: "The theme could not be applied",
    cleared: "Theme removed",
    deleteConfirm: "Delete this theme?",
  },
}
