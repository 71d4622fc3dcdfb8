/*
 * Takes one open notes panel through saving, a refusal, a lost answer and a double click on
 * delete, with the server calls replaced by mocks. The steps build on each other: the text left in
 * the field by one is what the next one sends, so they can't be reordered freely.
 */
import type { StaffNote } from '@kelva/contract/staff/accounts'
import { act, fireEvent, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { StaffNotesPanel } from './StaffNotesPanel'

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))

test('text typed while a note is being saved is the next note, and a refused one stays', async () => {
  const note = (id: string, body: string, canDelete: boolean): StaffNote => {
    return { id, body, canDelete, author: userOf(id), createdAt: '2026-01-01T10:00:00Z' }
  }
  const notes = [note('2', 'Benim', true), note('1', 'Onun', false)]
  const get = vi.spyOn(api, 'get').mockResolvedValue({ items: notes } as never)
  // Each post stores its own resolver here, which keeps the request pending until the test calls
  // it.
  let answer = () => {}
  const post = vi.spyOn(api, 'post').mockImplementation(() => new Promise((resolve) => (answer = () => resolve({}))))
  await openApp(
    <SudoProvider>
      <StaffNotesPanel targetType="USER" targetId="7" />
    </SudoProvider>,
  )

  const field = screen.getByTestId<HTMLTextAreaElement>('staff-note-input')
  const save = screen.getByRole('button', { name: 'Notu kaydet' })
  await userEvent.type(field, '  Uyarıldı ')
  await userEvent.dblClick(save)
  // Comparing the complete list of calls proves two things: the double click sent one request, and
  // the body was trimmed.
  expect(post.mock.calls).toEqual([['/staff/notes', { targetType: 'USER', targetId: '7', body: 'Uyarıldı' }]])
  // Typed while the first request is still pending. The field then differs from what was sent, so
  // success must not empty it.
  await userEvent.type(field, 've dinledi')
  await act(async () => answer())
  expect(field.value).toBe('  Uyarıldı ve dinledi')

  post.mockRejectedValue(new ApiError(409, 'CONFLICT', 'Olmadı.'))
  await userEvent.click(save)
  await screen.findByText('Olmadı.')
  expect(field.value).toBe('  Uyarıldı ve dinledi')

  // It was saved, but the answer was lost: the note is in the list, so nobody writes it again.
  post.mockRejectedValue(new ApiError(0, 'NETWORK', ''))
  // The list now holds the note that the failed request was meant to add. The search below is
  // limited to list items, because the text area could contain the same words.
  get.mockResolvedValue({ items: [...notes, note('3', 'Uyarıldı ve dinledi', false)] } as never)
  await userEvent.click(save)
  await screen.findByText('Uyarıldı ve dinledi', { selector: 'li *' })

  const rows = await screen.findAllByRole('listitem')
  // The rows follow the order of the mocked list: notes 2, 1 and 3, of which only the first may be
  // deleted.
  expect(rows.map((row) => within(row).queryByRole('button', { name: 'Notu sil' }) !== null)).toEqual([
    true,
    false,
    false,
  ])

  // The second click of a double click, which hits the next note.
  const remove = vi.spyOn(api, 'delete').mockResolvedValue(undefined as never)
  // A detail of 2 marks the second click of a pair, which the row must ignore.
  fireEvent.click(within(rows[0]!).getByRole('button', { name: 'Notu sil' }), { detail: 2 })
  expect(remove).not.toHaveBeenCalled()
})
