/*
 * Shows the first four commands in the menu, with the highlighted index held here.
 */
import { useUiText } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { SlashCommandMenu } from './SlashCommandMenu'
import { slashCommandEntries } from './slashCommands'

const SHOWN = 4

export function SlashCommandsStory() {
  const text = useUiText()
  // Memoised because the menu filters again whenever it gets a new array, which would otherwise
  // happen at each move of the highlight.
  const commands = useMemo(() => slashCommandEntries(text).slice(0, SHOWN), [text])
  const [active, setActive] = useState(0)
  return <SlashCommandMenu commands={commands} activeIndex={active} onActiveIndexChange={setActive} />
}
