import { foldForSearch } from '@kelva/shared/folding'
import type { IconName, UiText } from '@kelva/ui'

export interface SlashCommand {
  /** With its slash. */
  name: string
  description: string
  /** What is typed after the name. */
  usage?: string
  icon?: IconName
}

/** Each command with the key of its description and, where it takes more than its name, that of its usage. */
const SLASH_COMMAND_LIST = [
  ['/davet', 'chat.cmd.invite'],
  ['/anket', 'chat.cmd.poll'],
  ['/etkinlik', 'chat.cmd.event'],
  ['/zamanaşımı', 'chat.cmd.timeout', 'chat.cmd.timeout.usage'],
  ['/gif', 'chat.cmd.gif', 'chat.cmd.gif.usage'],
  ['/spoiler', 'chat.cmd.spoiler'],
  ['/me', 'chat.cmd.me'],
  ['/nick', 'chat.cmd.nick'],
  ['/shrug', 'chat.cmd.shrug'],
] as const

/** The commands with their texts in the language of the interface. */
export const slashCommandEntries = (text: UiText): SlashCommand[] =>
  SLASH_COMMAND_LIST.map(([name, description, usage]) => ({
    name,
    description: text(description),
    usage: usage && text(usage),
    icon: 'apps',
  }))

const foldedName = (name: string) => foldForSearch(name.replace(/^\//, ''))

/** The commands whose names begin with the query, then those that hold it elsewhere. */
export function filterSlashCommands(commands: readonly SlashCommand[], query: string): SlashCommand[] {
  const folded = foldedName(query)
  const places = commands.map((command) => ({ command, place: foldedName(command.name).indexOf(folded) }))
  return [...places.filter(({ place }) => place === 0), ...places.filter(({ place }) => place > 0)].map(
    ({ command }) => command,
  )
}
