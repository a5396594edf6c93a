/** A text from outside between marks that tell the model where it comes from, and that it cannot close itself. */
export function material(kind: string, source: Record<string, string>, text: string): string {
  const attributes = Object.entries(source).map(([name, value]) => ` ${name}="${value}"`)
  return `<${kind}${attributes.join("")}>\n${text.replaceAll(`</${kind}`, `< /${kind}`)}\n</${kind}>`
}
