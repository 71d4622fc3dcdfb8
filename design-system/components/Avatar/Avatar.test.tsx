/*
 * Checks what Avatar draws for different combinations of props, the names it exposes to assistive
 * technology, the tint it shares with CommunityIcon, the leftover count of AvatarStack and the
 * size steps of the status badge. The table of cases goes through one helper that reduces a render
 * to a single string.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { AvatarStack } from '../AvatarStack/AvatarStack'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Avatar, type AvatarProps, presenceBadgeSize } from './Avatar'

const ada = { id: '7', name: 'Ada Deniz', avatar: { src: null, art: 'cobalt' } }

/**
 * Yields 'image', 'portrait' or, failing both, the rendered text, so a row of the table can expect
 * initials such as AD directly.
 */
const shown = (props: AvatarProps) => {
  const { container } = render(<Avatar {...props} />)
  if (container.querySelector('img')) return 'image'
  return container.querySelector('.qv-portrait') ? 'portrait' : container.textContent
}

// The art `toString` is a property name that plain objects inherit; its row fails if the portrait
// check accepts inherited names.
test.each<[string, AvatarProps, string]>([
  ['an uploaded picture wins over art', { person: { ...ada, avatar: { src: '/a.png', art: 'cobalt' } } }, 'image'],
  ['art that names a persona is drawn', { person: ada }, 'portrait'],
  ['given initials win over art', { person: ada, initials: 'X' }, 'X'],
  ['art of another family gives the initials', { person: ada, image: { src: null, art: 'toString' } }, 'AD'],
  ['nobody is a question mark', {}, '?'],
])('%s', (_, props, expected) => {
  expect(shown(props)).toBe(expected)
})

test('a decorative avatar has no name, its status still has one', () => {
  render(<Avatar person={ada} decorative status="dnd" />)
  // Queries by role skip hidden elements, so the decorative picture drops out and the status label
  // is the one entry left.
  expect(screen.getAllByRole('img').map((image) => image.getAttribute('aria-label'))).toEqual(['Rahatsız Etmeyin'])
})

test('one identifier has one tint everywhere', () => {
  const { container } = render(
    <div>
      <Avatar person={{ id: '42', name: 'Bora' }} />
      <CommunityIcon community={{ id: '42', name: 'Mavi' }} />
    </div>,
  )
  const tints = [...container.querySelectorAll<HTMLElement>('.is-tinted')].map((e) =>
    e.style.getPropertyValue('--qv-tint'),
  )
  // Without this check the next one could pass on two undefined values when neither element is
  // tinted.
  expect(tints).toHaveLength(2)
  expect(tints[0]).toBe(tints[1])
})

test('a stack counts whom it leaves out', () => {
  const people = Array.from({ length: 6 }, (_, i) => ({ id: String(i), name: `Kişi ${i}` }))
  const { container, rerender } = render(<AvatarStack people={people} />)
  expect(container.querySelectorAll('.qv-avatar')).toHaveLength(4)
  expect(screen.getByRole('img', { name: '2 kişi daha' }).textContent).toBe('+2')
  // A negative `max` counts as zero: no avatar is drawn and all six people land in the counter.
  rerender(<AvatarStack people={people} max={-1} />)
  expect(container.textContent).toBe('+6')
})

test('the badge grows with the avatar', () => {
  // 24 and 25 lie on either side of a step, which pins the limits as inclusive.
  expect([24, 25, 40, 49, 96].map(presenceBadgeSize)).toEqual([8, 10, 12, 16, 22])
})
