/*
 * Joins the ranked entries, the recent ones and a way into the search into what the command
 * palette shows. The open flag and the query come from the palette store; while the palette is
 * open, places, settings and commands are gathered into lists, which are ranked against the query
 * and turned into items that navigate or run an action. While it is closed the lists are one
 * shared empty constant, so nothing is ranked. The memos build on each other, so a list that keeps
 * its identity saves the ranking after it.
 */
import { CommandPalette, type PaletteItem, parsePaletteQuery } from '@kelva/ui'
import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import { useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { canShow } from '../../core/frame/shellModules'
import { openSearch, usePaletteStore } from '../../core/frame/shellStores'
import { useGatewayStore } from '../../core/realtime/store'
import { hasPage } from '../../core/routes/pages'
import { ensureNamespaces, useI18nNamespace } from '../../core/texts/i18n'
import { fuzzyScore } from './fuzzyScore'
import { type PaletteChoice, placesSelector } from './places'
import { rankEntries } from './ranking'
import { recentPaletteIds, rememberPaletteItem } from './recentItems'
import { useCommands, useSettingsChoices, useVoiceCommands } from './useCommands'

/** How many entries are offered before anything is typed. */
const SHOWN_BLANK = 12
/** Letters that begin a word or follow the one before score more than this on average. */
const MEANT_LETTER_SCORE = 20
const GROUPS = ['channels', 'people', 'communities', 'messages', 'settings', 'commands'] as const
/**
 * One lasting reference: a fresh empty array from the selector would count as a change at each
 * realtime event, even with the palette closed.
 */
const NOTHING: readonly (readonly PaletteChoice[])[] = []

/** The quick access to all pages, and to frequent actions. */
export function CommandPaletteHost() {
  const { t } = useTranslation('shell')
  const { t: searchText } = useI18nNamespace('search')
  const { open, query, setOpen, setQuery } = usePaletteStore()
  const { results, recent } = usePaletteItems(open, query)
  const groupLabels = useMemo(
    () => ({
      ...Object.fromEntries(GROUPS.map((group) => [group, t(`palette.groups.${group}`)])),
      search: open ? searchText('palette.group') : '',
    }),
    [t, searchText, open],
  )
  return (
    <CommandPalette
      open={open}
      onOpenChange={setOpen}
      query={query}
      onQueryChange={setQuery}
      results={results}
      recent={recent}
      groupLabels={groupLabels}
      placeholder={t('palette.placeholder')}
    />
  )
}

/** Everything is gathered while the palette is open, and forgotten when it closes. */
function usePaletteItems(isOpen: boolean, query: string): { results: PaletteItem[]; recent: PaletteItem[] } {
  const navigate = useNavigate()
  // Each opening makes a new selector, and closing swaps it for one that returns the constant, so
  // the lists it has cached can be released.
  const places = useGatewayStore(useMemo(() => (isOpen ? placesSelector() : () => NOTHING), [isOpen]))
  const settings = useSettingsChoices(isOpen)
  const commands = useCommands()
  const voiceCommands = useVoiceCommands(places)
  const handOver = useSearchHandOver(query)
  // The order matters: entries with equal scores stay in it, so a place comes before a command
  // that answers equally well.
  const lists = useMemo(
    () => (isOpen ? [...places, settings, commands, voiceCommands] : NOTHING),
    [isOpen, places, settings, commands, voiceCommands],
  )
  useEffect(() => {
    if (!isOpen) return
    const namespaces = [
      hasPage('/settings/account') && 'settings',
      canShow('search') && 'search',
      hasPage('/staff') && 'moderation',
    ]
    void ensureNamespaces(namespaces.filter((namespace) => namespace !== false))
  }, [isOpen])

  const results = useMemo(() => {
    const choices = rankEntries(lists, query)
    const ranked = choices.map((choice) =>
      itemOf(
        choice,
        (path) => void navigate(path),
        () => rememberPaletteItem(choice.id),
      ),
    )
    // With a blank query each entry scores 1, so these are simply the first twelve in list order.
    const shown = query === '' ? ranked.slice(0, SHOWN_BLANK) : ranked
    // The way into the search is put first whenever there is one; its flag depends on how well the
    // best answer fits. A command found by "gnl" in "general" would score 46, below 20 × 3 = 60,
    // and count as chance; "genl" scores 102 against 80 and counts as meant.
    return handOver ? [{ ...handOver, isFallback: !isChanceCommand(choices[0], query) }, ...shown] : shown
  }, [lists, query, handOver, navigate])

  // Looks the stored ids up in the present lists, so an entry that has gone, such as a channel
  // that was deleted, drops out. The order is that of the ids, newest first, not that of the
  // lists.
  const recent = useMemo(() => {
    const ids = recentPaletteIds()
    const wanted = new Set(ids)
    const known = new Map<string, PaletteChoice>()
    for (const list of lists) {
      for (const choice of list) if (wanted.has(choice.id)) known.set(choice.id, choice)
    }
    return ids.flatMap((id) => known.get(id) ?? []).map((choice) => itemOf(choice, (path) => void navigate(path)))
  }, [lists, navigate])

  return { results, recent }
}

/** Enter must not run a command only because the letters of somebody's name are scattered in it. */
const isChanceCommand = (best: PaletteChoice | undefined, query: string) =>
  best?.group === 'commands' && fuzzyScore(query, best.title) < MEANT_LETTER_SCORE * query.trim().length

function itemOf(
  { id, group, title, subtitle, icon, face, keys, action }: PaletteChoice,
  open: (path: string) => void,
  onChoose?: () => void,
): PaletteItem {
  // The face is drawn only here, for the entries that ranking has let through and the recent ones,
  // not for each channel or friend gathered.
  return {
    ...{ id, group, title, subtitle, icon, avatar: face?.(), keys },
    // The id is remembered before the action runs; a string is an address to open, and a function
    // is called as it is.
    onSelect: () => {
      onChoose?.()
      if (typeof action === 'string') open(action)
      else action()
    },
  }
}

/** The way on into the search, which finds messages, and people who are not friends yet. */
function useSearchHandOver(query: string): PaletteItem | null {
  const { t } = useI18nNamespace('search')
  return useMemo(() => {
    const { prefix, text } = parsePaletteQuery(query)
    const wanted = text.trim()
    const isForPeople = prefix === '@'
    if ((prefix && !isForPeople) || !wanted || !canShow('search')) return null
    return {
      id: isForPeople ? 'search:people' : 'search:messages',
      group: 'search',
      title: t(isForPeople ? 'palette.people' : 'palette.item', { text: wanted }),
      icon: 'search',
      keys: isForPeople ? undefined : [PRIMARY_KEY, 'F'],
      onSelect: () => {
        usePaletteStore.getState().setOpen(false)
        openSearch({ query: wanted, tab: isForPeople ? 'people' : 'messages' })
      },
    }
  }, [query, t])
}
