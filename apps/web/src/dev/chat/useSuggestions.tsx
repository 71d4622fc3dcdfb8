/*
 * Reads the end of the composer text and suggests people for a trailing "@" word, or commands when
 * the whole text is one slash word. The list, the key handler and the ARIA attributes share one
 * list id and one active index, so they agree on the highlighted entry. Only the highlight is
 * state here; the text belongs to the caller, who must feed back what `onPick` receives.
 */
import { Autocomplete, autocompleteOptionId, type ComposerProps, handleAutocompleteKeys, useUiText } from '@kelva/ui'
import { type KeyboardEvent, type ReactNode, useState } from 'react'
import { fuzzyScore } from '../../shell/palette/fuzzyScore'
import { MENTION_CANDIDATES } from '../sample/people'
import { SlashCommandMenu } from './SlashCommandMenu'
import { slashCommandEntries } from './slashCommands'

/** The typed part of a name, or of a command that is the whole text. */
const MENTION = /(?:^|\s)@([^\s@]*)$/
/**
 * "/mu" gives "mu", while "/mu x" and "hi /mu" give nothing.
 */
const COMMAND = /^\/(\S*)$/

const MENTION_LIST = 'demo-mentions'
const COMMAND_LIST = 'demo-slash'

const PEOPLE = MENTION_CANDIDATES.map((person) => ({
  id: person.id,
  title: person.name,
  description: `@${person.handle}`,
  color: person.roleColor,
  person,
}))

interface Suggestions {
  /** Shown above the composer while there is something to suggest. */
  list: ReactNode
  onKeyDown: (event: KeyboardEvent) => void
  inputProps: ComposerProps['inputProps']
}

/** Offers people after an "@" and commands after a "/" at the start. `onPick` gets the complete new text. */
export function useSuggestions(text: string, onPick: (text: string) => void): Suggestions {
  const uiText = useUiText()
  const [highlight, setHighlight] = useState({ text, index: 0 })
  // An empty string means a bare "@" and still counts as a mention; only `undefined` means none.
  // "a@b" gives none, since the "@" must open the text or follow a space.
  const typedName = MENTION.exec(text)?.[1]
  const typedCommand = COMMAND.exec(text)?.[1]

  const people = typedName === undefined ? [] : PEOPLE.filter(({ title }) => fuzzyScore(typedName, title) > 0)
  const commands =
    typedCommand === undefined
      ? []
      : slashCommandEntries(uiText).filter(({ name }) => fuzzyScore(typedCommand, name.slice(1)) > 0)
  // The two patterns cannot match the same text, so at most one of the lists has entries.
  const names = people.length ? people.map(({ title }) => title) : commands.map(({ name }) => name)
  // Every change of the text begins at the first suggestion again.
  const active = highlight.text === text ? Math.min(highlight.index, names.length - 1) : 0
  // Stores the text along with the index, so an index chosen for an older text is ignored without
  // an effect to reset it.
  const activate = (index: number) => setHighlight({ text, index })
  const kept = typedName === undefined ? '' : text.slice(0, text.length - typedName.length)
  // The space at the end stops both patterns from matching, which closes the list after a pick.
  const pick = (name: string) => onPick(`${kept}${name} `)

  const listId = people.length ? MENTION_LIST : COMMAND_LIST
  const shared = { id: listId, activeIndex: active, onActiveIndexChange: activate }
  return {
    list: people.length ? (
      <Autocomplete {...shared} variant="people" label="Üyeler" items={people} onSelect={({ title }) => pick(title)} />
    ) : (
      commands.length > 0 && <SlashCommandMenu {...shared} commands={commands} onSelect={({ name }) => pick(name)} />
    ),
    onKeyDown: (event) =>
      handleAutocompleteKeys(event, {
        count: names.length,
        activeIndex: active,
        setActiveIndex: activate,
        onPick: () => pick(names[active]!),
        // There is no closed flag: closing adds a space to the text, so that neither pattern
        // matches any longer.
        onClose: () => onPick(`${text} `),
      }),
    inputProps: names.length
      ? {
          'aria-autocomplete': 'list',
          'aria-controls': listId,
          'aria-activedescendant': autocompleteOptionId(listId, active),
        }
      : undefined,
  }
}
