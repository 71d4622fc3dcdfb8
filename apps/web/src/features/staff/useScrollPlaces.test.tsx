/*
 * Checks useScrollPlaces with real navigation; scroll events are sent by hand because the hook
 * learns positions from them.
 */
import { fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { openApp } from '../../shell/testApp'
import { useScrollPlaces } from './useScrollPlaces'

function Pages() {
  return <div {...useScrollPlaces()} data-testid="pages" />
}

test('a page begins at its top, going back restores its scroll position, and a filter does not scroll', async () => {
  const { back, go } = await openApp(<Pages />, '/staff/users')
  const pages = screen.getByTestId('pages')
  const scrollTo = (place: number) => {
    pages.scrollTop = place
    fireEvent.scroll(pages)
  }
  scrollTo(700)
  await go('/staff/users?filter=staff')
  // The path is the same, so the position stays, although the filter added a history entry.
  expect(pages.scrollTop).toBe(700)
  scrollTo(900)
  await go('/staff/users/7')
  expect(pages.scrollTop).toBe(0)
  scrollTo(50)
  await back()
  // 900 was stored under the filter's entry, to which back returns; 700 belongs to the entry
  // before it.
  expect(pages.scrollTop).toBe(900)
})
