import { Autocomplete, useUiText } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { filterSlashCommands, type SlashCommand, slashCommandEntries } from './slashCommands'

interface SlashCommandMenuProps {
  /** The gallery's own commands if absent. */
  commands?: readonly SlashCommand[]
  /** What was typed after the slash. */
  query?: string
  /** The highlighted command, when the caller holds it. */
  activeIndex?: number
  onActiveIndexChange?: (index: number) => void
  onSelect?: (command: SlashCommand) => void
  /** The element id of the list, to which the caller's input refers. */
  id?: string
}

/** Suggests commands for what is typed into a composer; draws nothing when none fits. */
export function SlashCommandMenu({
  commands,
  query = '',
  activeIndex,
  onActiveIndexChange,
  onSelect,
  id = 'qv-slash',
}: SlashCommandMenuProps) {
  const text = useUiText()
  const [ownIndex, setOwnIndex] = useState(0)
  const items = useMemo(
    () =>
      filterSlashCommands(commands ?? slashCommandEntries(text), query).map((command) => ({
        id: command.name,
        title: command.name,
        description: command.description,
        icon: command.icon ?? 'apps',
        command,
      })),
    [commands, query, text],
  )
  if (items.length === 0) return null
  return (
    <Autocomplete
      id={id}
      label={text('chat.cmd.label')}
      items={items}
      activeIndex={Math.min(activeIndex ?? ownIndex, items.length - 1)}
      onActiveIndexChange={(index) => {
        setOwnIndex(index)
        onActiveIndexChange?.(index)
      }}
      onSelect={({ command }) => onSelect?.(command)}
    />
  )
}
