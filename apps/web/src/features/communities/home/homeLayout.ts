/** The layout of a community's home page, and the rules for changing it. */
import type { CommunityHome, HomeLayout, HomeSectionState } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { HOME_SECTIONS, type HomeSection } from '@kelva/contract/tables'

export const MAX_FEATURED = 3

export const HOME_MAIN_SECTIONS: readonly HomeSection[] = ['featured', 'announcement', 'popular', 'welcome']
export const HOME_SIDE_SECTIONS: readonly HomeSection[] = ['voice', 'upcoming', 'media', 'newMembers']

const clamped = (value: number) => Math.min(1, Math.max(0, value))

/** Every known section once, in the saved order; missing ones follow hidden, and the cover comes first. */
export function normalizeHomeSections(saved: readonly HomeSectionState[]): HomeSectionState[] {
  const sections = new Map<HomeSection, HomeSectionState>()
  for (const { id, visible } of saved) {
    if (HOME_SECTIONS.includes(id) && !sections.has(id)) sections.set(id, { id, visible })
  }
  for (const id of HOME_SECTIONS) if (!sections.has(id)) sections.set(id, { id, visible: false })
  return [...sections.values()].sort((a, b) => Number(b.id === 'hero') - Number(a.id === 'hero'))
}

export function homeLayoutFrom(layout: CommunityHome['layout'], welcomeText: string): HomeLayout {
  const { x, y } = layout.bannerFocus
  return {
    sections: normalizeHomeSections(layout.sections),
    featuredChannelIds: [...layout.featuredChannelIds],
    welcomeText,
    bannerFocus: { x, y },
  }
}

/** Whether the cover is shown, and the visible sections of the two columns. */
export function splitHomeSections(sections: readonly HomeSectionState[]) {
  const visible = sections.flatMap(({ id, visible }) => (visible ? id : []))
  return {
    hero: visible.includes('hero'),
    main: visible.filter((id) => HOME_MAIN_SECTIONS.includes(id)),
    side: visible.filter((id) => HOME_SIDE_SECTIONS.includes(id)),
  }
}

/** Swaps a section with the one above (−1) or below (+1). Nothing comes before the cover. */
export function moveHomeSection(
  sections: readonly HomeSectionState[],
  id: HomeSection,
  step: -1 | 1,
): readonly HomeSectionState[] {
  const from = sections.findIndex((section) => section.id === id)
  const neighbour = sections[from + step]
  if (from < 0 || id === 'hero' || !neighbour || neighbour.id === 'hero') return sections
  return sections.with(from, neighbour).with(from + step, sections[from]!)
}

export function toggleFeaturedChannel(ids: readonly Snowflake[], channelId: Snowflake): readonly Snowflake[] {
  if (ids.includes(channelId)) return ids.filter((id) => id !== channelId)
  return ids.length < MAX_FEATURED ? [...ids, channelId] : ids
}

/** The layout in the form that the server expects. */
export function homeLayoutBody({ sections, featuredChannelIds, welcomeText, bannerFocus }: HomeLayout): HomeLayout {
  return {
    sections,
    featuredChannelIds: featuredChannelIds.slice(0, MAX_FEATURED),
    welcomeText,
    bannerFocus: { x: clamped(bannerFocus.x), y: clamped(bannerFocus.y) },
  }
}
