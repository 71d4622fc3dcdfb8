/*
 * Checks that the card and the button inside it react separately to mouse and keyboard, and that
 * unknown counts leave no trace in the page.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { CommunityCard } from './CommunityCard'

const community = {
  id: '1',
  name: 'Pixel',
  icon: { src: null, art: null },
  banner: null,
  verified: false,
  memberCount: null,
  onlineCount: 1250,
}

test('the card opens by click and key, and never through the button inside it', async () => {
  const onOpen = vi.fn()
  const onJoin = vi.fn()
  render(<CommunityCard community={community} onOpen={onOpen} onJoin={onJoin} />)
  const card = screen.getByRole('article', { name: 'Pixel' })
  await userEvent.click(screen.getByRole('button', { name: 'Katıl' }))
  // The click left focus on the join button, so the space presses that button a second time: two
  // joins and still no opening.
  await userEvent.keyboard(' ')
  expect([onJoin.mock.calls.length, onOpen.mock.calls.length]).toEqual([2, 0])
  await userEvent.click(screen.getByText('Pixel'))
  card.focus()
  await userEvent.keyboard(' ')
  expect(onOpen).toHaveBeenCalledTimes(2)
})

test('only the counts that are known are shown', () => {
  const { container, rerender } = render(<CommunityCard community={community} />)
  // 1250 is shortened to 1.3K, and the member count, being null, adds no text.
  expect(container.querySelector('.qv-stats')?.textContent).toBe('1.3K çevrimiçi')
  rerender(<CommunityCard community={{ ...community, onlineCount: null }} />)
  expect(container.querySelector('.qv-stats')).toBeNull()
})
