import type { ReactNode } from 'react'
import type { IconName } from '../../icons'

/** The scopes, in the order of their chips; `text` names each one's kit text. */
export const PALETTE_PREFIXES = [
  { prefix: '#', text: 'palette.prefix.channels' },
  { prefix: '@', text: 'palette.prefix.people' },
  { prefix: '*', text: 'palette.prefix.communities' },
  { prefix: '>', text: 'palette.prefix.commands' },
] as const

export type PalettePrefix = (typeof PALETTE_PREFIXES)[number]['prefix']

/** Splits a query into its scope and what is searched for. */
export function parsePaletteQuery(query: string): { prefix: PalettePrefix | null; text: string } {
  const scope = PALETTE_PREFIXES.find(({ prefix }) => query.startsWith(prefix))
  return scope ? { prefix: scope.prefix, text: query.slice(1).trimStart() } : { prefix: null, text: query }
}

export interface PaletteItem {
  /** Unique in the list. */
  id: string
  /** The key of the group under which it is listed. */
  group: string
  title: string
  subtitle?: string
  icon?: IconName
  /** Drawn instead of the icon. */
  avatar?: ReactNode
  keys?: readonly string[]
  /** A fallback, such as another kind of search: Enter takes it only if there is nothing else. */
  isFallback?: boolean
  onSelect: () => void
}

export const RECENT = '__recent'

export interface PaletteSection {
  key: string
  label: string
  /** Each with its place among all entries as shown. */
  entries: { item: PaletteItem; index: number }[]
}

interface SectionInput {
  results: readonly PaletteItem[]
  /** Listed first; the caller leaves them out while there is a query. */
  recent: readonly PaletteItem[]
  recentLabel: string
  groupLabels: Readonly<Record<string, string>>
}

/** The entries by group, the groups in the order in which each first occurs. */
export function paletteSections({ results, recent, recentLabel, groupLabels }: SectionInput): PaletteSection[] {
  const groups = new Map<string, PaletteItem[]>()
  if (recent.length) groups.set(RECENT, [...recent])
  for (const item of results) {
    const group = groups.get(item.group)
    if (group) group.push(item)
    else groups.set(item.group, [item])
  }
  let index = 0
  return [...groups].map(([key, items]) => ({
    key,
    label: key === RECENT ? recentLabel : (groupLabels[key] ?? key),
    entries: items.map((item) => ({ item, index: index++ })),
  }))
}
