import { useState } from "react"
import { useTranslation } from "react-i18next"
import { useMenuKeys } from "./useMenuKeys.ts"

export interface SlashCommand {
  name: string
  description: string
  run(): void
}

/** What follows the slash, when the whole text is the beginning of a command. */
export function slashQueryOf(text: string): string | undefined {
  return /^\/([\w-]*)$/.exec(text)?.[1]
}

/** The menu that a slash opens; nothing while there is none. */
export function useSlashCommands(
  text: string,
  commands: readonly SlashCommand[],
  setText: (text: string) => void,
) {
  const { t } = useTranslation()
  const [dismissed, setDismissed] = useState<string>()
  const query = slashQueryOf(text)
  const found = commands.filter(({ name }) => name.startsWith(query?.toLowerCase() ?? ""))
  const select = (index: number) => {
    setText("")
    found[index]?.run()
  }
  const close = () => setDismissed(query)
  const menu = useMenuKeys({ count: found.length, state: query ?? "", select, close })
  // What was dismissed comes back with other letters.
  if (dismissed !== undefined && dismissed !== query) setDismissed(undefined)
  if (query === undefined || query === dismissed || found.length === 0) return undefined
  return {
    ...menu,
    select,
    title: t("messages.slash.title"),
    hint: t("messages.slash.hint"),
    items: found.map(({ name, description }) => ({ key: name, label: `/${name}`, description })),
  }
}
