/*
 * Checks the pure layout rules and the splitting of announcements with small literal inputs,
 * without a server or a rendered page.
 */
import type { HomeSectionState } from '@kelva/contract/communities'
import { expect, test } from 'vitest'
import {
  homeLayoutBody,
  homeLayoutFrom,
  moveHomeSection,
  normalizeHomeSections,
  splitHomeSections,
  toggleFeaturedChannel,
} from './homeLayout'
import { splitAnnouncement } from './sections/splitAnnouncement'

/**
 * The cast lets a test use ids that are not in the type, such as the unknown one below.
 */
const state = (id: string, visible = true) => ({ id, visible }) as HomeSectionState
/**
 * Writes a hidden section with a leading minus, so one list of strings compares both order and
 * visibility.
 */
const ids = (sections: readonly HomeSectionState[]) => sections.map(({ id, visible }) => (visible ? id : `-${id}`))

test('a saved list becomes nine sections with the cover first', () => {
  // Covers three cases at once: the unknown id is dropped, the second voice entry does not hide
  // the first, and the cover moves to the front from third place.
  const saved = [state('voice'), state('spaceship'), state('hero'), state('voice', false), state('welcome')]
  const sections = normalizeHomeSections(saved)
  expect(ids(sections)).toEqual([
    'hero',
    'voice',
    'welcome',
    '-featured',
    '-announcement',
    '-upcoming',
    '-popular',
    '-media',
    '-newMembers',
  ])
  expect(splitHomeSections(sections)).toEqual({ hero: true, main: ['welcome'], side: ['voice'] })
})

test('nothing moves past the cover or the end', () => {
  const sections = [state('hero'), state('voice'), state('media')]
  const moved = (id: 'hero' | 'voice' | 'media' | 'welcome', step: 1 | -1) => ids(moveHomeSection(sections, id, step))
  expect(moved('media', -1)).toEqual(['hero', 'media', 'voice'])
  // In turn: the cover is above, the list ends below, the cover itself is pinned, and the id is
  // not in the list.
  for (const [id, step] of [
    ['voice', -1],
    ['media', 1],
    ['hero', 1],
    ['welcome', 1],
  ] as const) {
    expect(moved(id, step)).toEqual(['hero', 'voice', 'media'])
  }
})

test('a layout is sent within its limits', () => {
  // One channel too many and an x above 1, to show that the body cuts the first to three and
  // clamps the second to 1.
  const layout = {
    sections: [state('hero')],
    featuredChannelIds: ['1', '2', '3', '4'],
    bannerFocus: { y: 0.5, x: 1.4 },
  }
  const base = homeLayoutFrom(layout, 'hi')
  expect(homeLayoutBody(base)).toMatchObject({ featuredChannelIds: ['1', '2', '3'], bannerFocus: { x: 1, y: 0.5 } })
  expect([toggleFeaturedChannel(['1', '2', '3'], '4'), toggleFeaturedChannel(['1', '2', '3'], '2')]).toEqual([
    ['1', '2', '3'],
    ['1', '3'],
  ])
})

test('the first line of an announcement is its title unless it is a long paragraph', () => {
  // One character over the limit: 91 make a body, while the 90 left by the slice still make a
  // title.
  const long = 'a'.repeat(91)
  expect(splitAnnouncement(long)).toEqual({ title: '', body: long })
  expect(splitAnnouncement(long.slice(1))).toEqual({ title: long.slice(1), body: '' })
  expect(splitAnnouncement(' News\n\nfirst\nsecond ')).toEqual({ title: 'News', body: 'first second' })
})
