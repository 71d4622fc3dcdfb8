/*
 * Drives the real `Rail` and `RailFolder` through DOM events and checks the callbacks, the order
 * shown and the accessible names. `setup` renders three communities with mock callbacks and
 * returns helpers; `drag` plays the pointer sequence that `useRailReorder` listens for. Elements
 * are found by role and name, so the name that `RailItem` builds is part of what is tested. The
 * expected texts are Turkish, the language rendered here without any locale being set.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import type { CommunityView } from '../../views'
import { Rail, type RailProps } from './Rail'
import { RailFolder } from './RailFolder'

/**
 * The identifier equals the name, so an order received by `onReorder` can be compared with the
 * names on screen.
 */
const community = (name: string): CommunityView => ({
  id: name,
  name,
  icon: { src: null, art: null },
  banner: null,
  verified: false,
  memberCount: null,
  onlineCount: null,
})
const three = ['Ada', 'Bora', 'Cem'].map((name) => ({ community: community(name) }))

function setup(props: Partial<RailProps> = {}) {
  const onReorder = vi.fn()
  const onSelectCommunity = vi.fn()
  const rail = <Rail communities={three} onReorder={onReorder} onSelectCommunity={onSelectCommunity} {...props} />
  const { rerender } = render(rail)
  const item = (name: string) => screen.getByRole('button', { name })
  // Keeps the fixed buttons such as home and add out of the list. An entry with marks would drop
  // out too, since its `aria-label` is then longer than the bare name.
  const names = () =>
    screen
      .getAllByRole('button')
      .map((button) => button.getAttribute('aria-label'))
      .filter((name) => three.some((entry) => entry.community.name === name))
  /** Presses an item, moves down by `way` px and lets go, with the click that a browser sends after it. */
  const drag = (name: string, way: number, { pointerType = 'mouse', release = true } = {}) => {
    const pointer = { pointerId: 1, pointerType, button: 0, clientY: 100 }
    fireEvent.pointerDown(item(name), pointer)
    fireEvent.pointerMove(item(name), { ...pointer, clientY: 100 + way })
    if (!release) return
    fireEvent.pointerUp(item(name), { ...pointer, clientY: 100 + way })
    fireEvent.click(item(name))
  }
  return { rerender, item, names, drag, onReorder, onSelectCommunity }
}

// The distances follow from a step of 54 px: boxes without a layout measure 0, so `measure` falls
// back to a height of 44 plus a gap of 10. 30 / 54 rounds to 1 and 26 / 54 to 0; 900 / 54 gives
// 17, clamped to the last index, 2. A move of 3 px stays under the threshold of 4 and remains a
// click.
test.each<[string, number, { pointerType?: string }, string[] | null, boolean]>([
  ['a press that hardly moves selects', 3, {}, null, true],
  [
    'a drag past half the way to the next place moves the community and selects nothing',
    30,
    {},
    ['Bora', 'Ada', 'Cem'],
    false,
  ],
  ['a shorter drag changes nothing and selects nothing', 26, {}, null, false],
  ['a drag far beyond the list ends at its last place', 900, {}, ['Bora', 'Cem', 'Ada'], false],
  ['a finger scrolls the list and never drags', 30, { pointerType: 'touch' }, null, true],
])('%s', (_, way, options, order, selects) => {
  const { drag, onReorder, onSelectCommunity } = setup()
  drag('Ada', way, options)
  expect(onReorder.mock.calls).toEqual(order ? [[order]] : [])
  expect(onSelectCommunity).toHaveBeenCalledTimes(selects ? 1 : 0)
})

test('Escape gives up a drag, and the click that follows it too', () => {
  const { item, drag, onReorder, onSelectCommunity } = setup()
  // 60 px is one full place, so a release here would reorder; only the Escape below prevents it.
  drag('Ada', 60, { release: false })
  fireEvent.keyDown(window, { key: 'Escape' })
  fireEvent.pointerUp(item('Ada'), { pointerId: 1, clientY: 160 })
  fireEvent.click(item('Ada'))
  expect(onReorder).not.toHaveBeenCalled()
  expect(onSelectCommunity).not.toHaveBeenCalled()
  // The next press counts again, also when no click came to be swallowed.
  drag('Ada', 0)
  // Pressing clears the flag that swallows clicks, so this click arrives. Exactly one call also
  // shows that the cancelled drag's click never did.
  expect(onSelectCommunity).toHaveBeenCalledExactlyOnceWith('Ada')
})

test('the keyboard moves a community, keeps the focus on it and says where it is', async () => {
  const { item, names, onReorder } = setup()
  item('Ada').focus()
  // Ada is first, so moving up would lead to index -1 and is ignored.
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}')
  expect(onReorder).not.toHaveBeenCalled()
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
  expect(names()).toEqual(['Bora', 'Ada', 'Cem'])
  expect(document.activeElement).toBe(item('Ada'))
  expect(screen.getByRole('status').textContent).toBe('Ada, 2. sıraya taşındı')
})

test("a new list of the caller's replaces the order just made by hand", () => {
  const { rerender, names, drag } = setup()
  drag('Ada', 30)
  expect(names()).toEqual(['Bora', 'Ada', 'Cem'])
  // The entries are the same, but the array is new: the rail drops the order made by hand as soon
  // as the identity of `communities` changes.
  rerender(<Rail communities={[...three]} />)
  expect(names()).toEqual(['Ada', 'Bora', 'Cem'])
})

test('an entry with a number is announced by what it counts, and not as unread besides', () => {
  setup({ messagesMentions: 3, communities: [{ ...three[0]!, unread: true, mentions: 120, inVoice: true }] })
  expect(screen.getByRole('button', { name: 'Direkt mesajlar, 3 okunmamış' })).toBeTruthy()
  // The name carries the full number, while the visible mark is capped.
  expect(screen.getByRole('button', { name: 'Ada, 120 bahsedilme, ses kanalındasın' }).textContent).toContain('99+')
})

/**
 * `RailFolder` keeps no open state of its own, so this wrapper holds it.
 */
function Folder({ onToggle }: { onToggle?: () => void }) {
  const [open, setOpen] = useState(false)
  const toggle = () => {
    onToggle?.()
    setOpen(!open)
  }
  return (
    <RailFolder name="Oyun" communities={[community('Ada')]} mentions={4} open={open} onToggle={toggle}>
      <span>içerik</span>
    </RailFolder>
  )
}

test('an open folder leaves the marks to its entries', async () => {
  render(<Folder />)
  await userEvent.click(screen.getByRole('button', { name: 'Klasör: Oyun, 4 bahsedilme', expanded: false }))
  // A string name must match completely, so this fails if the mention count is still announced on
  // the open folder.
  const button = screen.getByRole('button', { name: 'Klasör: Oyun', expanded: true })
  expect(screen.getByRole('group', { name: 'Oyun' }).id).toBe(button.getAttribute('aria-controls'))
})
