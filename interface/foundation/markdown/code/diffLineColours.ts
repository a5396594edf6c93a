/**
 * Gives a line of a diff its background from its first characters. The CSS `light-dark()` value
 * carries both colours, so the browser picks one by the colour scheme in force, without a new
 * render.
 */
export const DIFF_LINE_COLOURS = {
  additionBgLight: "#e6ffec",
  additionBgDark: "rgba(46,160,67,0.15)",
  deletionBgLight: "#ffebe9",
  deletionBgDark: "rgba(248,81,73,0.15)",
  hunkBgLight: "#ddf4ff",
  hunkBgDark: "rgba(56,139,253,0.15)",
}

/** The background of a line of a diff, in the mode of the page. */
export function diffLineBackground(line: string): string | undefined {
  const colours = DIFF_LINE_COLOURS
  // "+++" and "---" open the lines that name the files, which get no colour, unlike added and
  // deleted lines.
  if (line.startsWith("+") && !line.startsWith("+++"))
    return `light-dark(${colours.additionBgLight}, ${colours.additionBgDark})`
  if (line.startsWith("-") && !line.startsWith("---"))
    return `light-dark(${colours.deletionBgLight}, ${colours.deletionBgDark})`
  return line.startsWith("@@") ? `light-dark(${colours.hunkBgLight}, ${colours.hunkBgDark})` : undefined
}
