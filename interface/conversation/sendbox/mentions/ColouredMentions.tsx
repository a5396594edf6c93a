import type { Mention } from "./parseMentions.ts"

/** The text with the names of files in colour. */
export function ColouredMentions({ text, mentions }: { text: string; mentions: readonly Mention[] }) {
  return (
    <>
      {mentions.map(({ start, end }, index) => (
        <span key={start}>
          {text.slice(mentions[index - 1]?.end ?? 0, start)}
          <mark>{text.slice(start, end)}</mark>
        </span>
      ))}
      {text.slice(mentions.at(-1)?.end ?? 0)}
    </>
  )
}
