/*
 * Checks the two sidebars through what they render: which place is marked as current, whether the
 * viewer appears in a room, and how a conversation describes its people.
 */
import { render, screen, within } from '@testing-library/react'
import { expect, test } from 'vitest'
import { PERSON } from '../sample/people'
import { ScreenChannelSidebar, type ScreenVoice } from './ScreenChannelSidebar'
import { ScreenDmRow } from './ScreenPersonalSidebar'

/**
 * The same two people are put in whichever room is named, so the cases differ by the room alone.
 */
const inRoom = (room: string): ScreenVoice => ({ room, users: [PERSON.lavo, PERSON.nuve] })

test.each([
  ['a text channel is open', {}, ['genel-sohbet'], 0],
  ['the home page is open', { home: true }, ['Topluluk Ana Sayfası'], 0],
  ['the viewer is in an empty room', { voice: inRoom('Lobi') }, ['Lobi, ses kanalı'], 1],
  ['the room is none of the channels', { voice: inRoom('Yok') }, [], 0],
])('one place at most is marked: %s', (_, props, active, marks) => {
  // Comparing the whole list of marked rows catches a second mark as well as a wrong one.
  const { container } = render(<ScreenChannelSidebar {...props} />)
  const current = Array.from(container.querySelectorAll('[aria-current="page"]'), (row) => row.textContent)
  expect(current).toEqual(active)
  expect(screen.queryAllByText(/\(sen\)/)).toHaveLength(marks)
  // The connection notice depends on voice being given at all, so it is expected even for the room
  // 'Yok', which marks no channel.
  expect(screen.queryAllByText('Ses bağlı')).toHaveLength('voice' in props ? 1 : 0)
})

test.each([
  [{ id: PERSON.noya, name: 'Noya' }, 'Çevrimdışı', 1],
  [{ id: 'group', name: 'Ekip', group: [PERSON.tiko, PERSON.ferin] }, '4 üye', 2],
  [{ id: 'group', name: 'Ekip', group: [PERSON.tiko] }, '4 üye', 1],
])('a conversation tells who is in it: %j', (dm, line, pictures) => {
  // The last case pins the fallback: a group of one person gets a single picture, yet keeps the
  // group's line of text.
  const { container } = render(<ScreenDmRow dm={dm} selected={false} />)
  expect(within(container).getByText(line)).toBeTruthy()
  expect(container.querySelectorAll('.qv-avatar')).toHaveLength(pictures)
})
