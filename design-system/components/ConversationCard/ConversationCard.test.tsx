/*
 * Checks which picture ConversationCard prefers and when it shows the unread count, by rendering
 * one card and then rerendering it with other props.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ConversationCard } from './ConversationCard'

const ada = { id: '7', name: 'Ada', status: 'online' } as const
const pixel = {
  id: '1',
  name: 'Pixel',
  icon: { src: null, art: null },
  banner: null,
  verified: false,
  memberCount: null,
  onlineCount: null,
}

test('a community’s picture wins over a person’s, and only unread messages are counted', () => {
  const { container, rerender } = render(
    <ConversationCard community={pixel} person={ada} channel="genel" text="Selam" time="12:00" unread={3} />,
  )
  expect(container.querySelector('.qv-cicon-initials')).toBeTruthy()
  expect(container.querySelector('.qv-avatar')).toBeNull()
  expect(screen.getByRole('img', { name: '3 okunmamış mesaj' }).textContent).toBe('3')
  rerender(<ConversationCard person={ada} text="Selam" time="12:00" unread={0} />)
  // getByRole throws on more than one match, so this also proves that a zero count adds no second
  // image beside the status dot.
  expect(screen.getByRole('img').getAttribute('aria-label')).toBe('Çevrimiçi')
  expect(container.querySelector('.is-unread, .qv-count')).toBeNull()
})
