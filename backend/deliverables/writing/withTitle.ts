/** A text that does not open on a heading gets its title as one. */
export function withTitle(title: string, markdown: string): string {
  return /^\s*# /.test(markdown) ? markdown : `# ${title}\n\n${markdown}`
}
