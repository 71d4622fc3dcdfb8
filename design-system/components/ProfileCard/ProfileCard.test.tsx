/*
 * Tests the parts of the profile card where timing or missing data matters: saving a note, sending
 * a quick message, optional sections and the elapsed time of an activity. The note and message
 * tests drive the card through its callbacks with promises they control, then compare both the
 * field and the calls.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { ActivityView, PersonView } from '../../views'
import { ActivityCard } from '../ActivityCard/ActivityCard'
import { ProfileCard, type ProfileCardProps } from './ProfileCard'

const activity: ActivityView = { type: 'playing', name: 'Satranç', detail: null, startedAt: null }
/**
 * Has no status and no note, so each test adds just the props it is about.
 */
const ece: PersonView = { id: '2', name: 'Ece', handle: 'ece', activity }
const card = (props: Partial<ProfileCardProps>) => <ProfileCard person={ece} {...props} />

test('a note that is typed on while its first words are saved keeps what was typed', async () => {
  // Holds the resolver of each save, so that the test decides when the server answers.
  const answers: (() => void)[] = []
  const save = vi.fn(() => new Promise<void>((resolve) => answers.push(resolve)))
  const { rerender, unmount } = render(card({ note: '', onNoteChange: save }))
  const field = screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Not' })
  await userEvent.type(field, 'kedi')
  fireEvent.blur(field)
  await userEvent.type(field, ' sever')
  fireEvent.blur(field)
  // The first words come back as the stored note while longer text is in the field. Neither this
  // nor the answer to the first save may replace it, since both concern "kedi" and the field holds
  // "kedi sever".
  rerender(card({ note: 'kedi', onNoteChange: save }))
  await act(async () => answers[0]!())
  expect(field.value).toBe('kedi sever')
  await userEvent.type(field, '!')
  // A card that is closed fires no blur event.
  unmount()
  // The last call comes from the unmount: its text differs from what was last sent. The second
  // save never got an answer and does not hold it back.
  expect(save.mock.calls).toEqual([['kedi'], ['kedi sever'], ['kedi sever!']])
})

test('a note of another device shows, and a field nobody changed saves nothing', async () => {
  const save = vi.fn()
  const { rerender, unmount } = render(card({ note: 'eski', onNoteChange: save }))
  const field = screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Not' })
  // Typing and deleting a letter brings the field back to the note, which counts as unchanged.
  // That is why the new note may show and leaving saves nothing.
  await userEvent.type(field, 'x{Backspace}')
  rerender(card({ note: 'yeni', onNoteChange: save }))
  expect(field.value).toBe('yeni')
  unmount()
  expect(save).not.toHaveBeenCalled()
})

test('a quick message goes out trimmed and stays when it fails', async () => {
  const send = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(undefined)
  render(card({ onSendMessage: send }))
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: '@ece adlı kişiye mesaj gönder' })
  // The first Enter finds only blanks and sends nothing, and Shift+Enter is ignored. The last
  // Enter sends "selam", which is rejected, so the field keeps its text with all the blanks:
  // three, one more before the word and one after it.
  await userEvent.type(field, '   {Enter} selam {Shift>}{Enter}{/Shift}{Enter}')
  expect(field.value).toBe('    selam ')
  await userEvent.type(field, '{Enter}')
  expect(field.value).toBe('')
  expect(send.mock.calls).toEqual([['selam'], ['selam']])
})

// Each row gives a title, the props, a text and whether that text is shown. A null activity hides
// the one of the person, while leaving it out falls back to it.
test.each<[string, Partial<ProfileCardProps>, string, boolean]>([
  ['the activity of the person', {}, 'Satranç', true],
  ['none when the host says so', { activity: null }, 'Satranç', false],
  ['friends alone', { mutualCommunityCount: 0, mutualFriendCount: 2 }, '2 ortak arkadaş', true],
  ['a way to the first role', { onEditRoles: () => {} }, 'Roller', true],
])('shows %s', (_, props, text, isShown) => {
  render(card(props))
  expect(screen.queryByText(text) !== null).toBe(isShown)
})

// A start in the future, as with -5 seconds, reads like one just now. The same number serves as
// progress, so it also shows the limits: 59000 becomes 100 and -5000 becomes 0.
test.each([
  [59_000, 'az önce'],
  [-5_000, 'az önce'],
  [60 * 60_000, 'Açılış · 1 sa'],
  [61 * 60_000, 'Açılış · 1 sa 1 dk'],
])('after %d ms an activity has lasted "%s"', (ms, text) => {
  const now = Date.parse('2026-05-01T12:00:00Z')
  const startedAt = new Date(now - ms).toISOString()
  // Only the rows whose expected text begins with the detail get one.
  const detail = text.startsWith('Açılış') ? 'Açılış' : null
  render(<ActivityCard activity={{ ...activity, detail, startedAt }} now={now} progress={ms} />)
  screen.getByText(text)
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe(ms > 0 ? '100' : '0')
})
