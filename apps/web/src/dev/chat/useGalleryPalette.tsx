/*
 * Turns sample channels, people, communities and commands into the props of a command palette. All
 * four kinds are flattened once, at module load, into one list, and the hook binds each entry to
 * `onPick`. A typed query is then split into a scope and a text; the scope narrows the list and
 * the text ranks what is left. Recent entries come from the same bound list, so picking one acts
 * just as picking a result does.
 */
import {
  Avatar,
  type CommandPaletteProps,
  Emblem,
  type PaletteItem,
  type PalettePrefix,
  parsePaletteQuery,
  useUiText,
} from '@kelva/ui'
import { useMemo, useState } from 'react'
import { fuzzyScore } from '../../shell/palette/fuzzyScore'
import { SAMPLE_COMMUNITIES } from '../sample/communities'
import { PALETTE_CHANNELS, PALETTE_COMMANDS } from '../sample/palette'
import { PERSON, SAMPLE_PEOPLE } from '../sample/people'

/**
 * Limits ranked results only; a scope without text lists its whole group.
 */
const MAX_RESULTS = 12
/**
 * Each value must equal the `group` of its choices, because `findChoices` compares the two, and it
 * also ends a `palette.prefix.` text key.
 */
const GROUPS: Record<PalettePrefix, string> = { '#': 'channels', '@': 'people', '*': 'communities', '>': 'commands' }
/**
 * Full ids, with the letter that CHOICES puts in front; a bare id would match nothing. The list
 * only tests membership, so recent entries appear in the order of CHOICES.
 */
const RECENT = [`c:${PALETTE_CHANNELS[0]!.id}`, `u:${PERSON.nuve}`, 'x:join-voice']

type Choice = Omit<PaletteItem, 'onSelect'>

/**
 * The letter before each id keeps a channel and a community of the same id apart.
 */
const CHOICES: readonly Choice[] = [
  ...PALETTE_CHANNELS.map(
    ({ id, community }): Choice => ({
      id: `c:${id}`,
      group: 'channels',
      title: `#${id}`,
      subtitle: community,
      icon: 'text-channel',
    }),
  ),
  ...Object.values(SAMPLE_PEOPLE).map(
    (person): Choice => ({
      id: `u:${person.id}`,
      group: 'people',
      title: person.name,
      subtitle: `@${person.handle}`,
      avatar: <Avatar person={person} size={24} status={person.status} decorative />,
    }),
  ),
  ...SAMPLE_COMMUNITIES.map(
    ({ id, name, last }): Choice => ({
      id: `k:${id}`,
      group: 'communities',
      title: name,
      subtitle: last,
      avatar: <Emblem id={id} size={24} radius={7} />,
    }),
  ),
  ...PALETTE_COMMANDS.map((command): Choice => ({ ...command, id: `x:${command.id}`, group: 'commands' })),
]

/** The choices that answer a query, best first; a scope alone lists all that it holds. */
function findChoices<T extends Choice>(choices: readonly T[], query: string): readonly T[] {
  const { prefix, text } = parsePaletteQuery(query)
  const pool = prefix ? choices.filter(({ group }) => group === GROUPS[prefix]) : choices
  if (!text.trim()) return prefix ? pool : []
  // A title score of 5 beats a subtitle score of 8, which counts as 4. A score of 0 drops out, and
  // equal scores keep their list order because the sort is stable.
  return pool
    .map((choice) => ({ choice, score: scoreOf(choice, text) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, MAX_RESULTS)
    .map(({ choice }) => choice)
}

/** The second line counts for half. */
const scoreOf = ({ title, subtitle = '' }: Choice, text: string) =>
  Math.max(fuzzyScore(text, title.replace(/^#/, '')), fuzzyScore(text, subtitle) / 2)

type Palette = Pick<CommandPaletteProps, 'query' | 'onQueryChange' | 'results' | 'recent' | 'groupLabels'>

/** The state of a command palette over the sample data. `onPick` stays the same function, and gets the chosen text. */
export function useGalleryPalette(onPick: (text: string) => void): Palette {
  const text = useUiText()
  const [query, setQuery] = useState('')
  // Depends on `onPick`, so a caller that passes a new function on each render rebuilds the items,
  // and with them the results.
  const items = useMemo(
    () => CHOICES.map((choice): PaletteItem => ({ ...choice, onSelect: () => onPick(choice.title) })),
    [onPick],
  )
  return {
    query,
    onQueryChange: setQuery,
    results: useMemo(() => findChoices(items, query), [items, query]),
    recent: useMemo(() => items.filter(({ id }) => RECENT.includes(id)), [items]),
    groupLabels: useMemo(
      () => Object.fromEntries(Object.values(GROUPS).map((group) => [group, text(`palette.prefix.${group}`)])),
      [text],
    ),
  }
}
