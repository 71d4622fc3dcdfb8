/*
 * Checks the store of saved messages and the search over them. Requests stay open until a test
 * answers them, so a test can look at the state in between and mix answers with events. All store
 * tests use message 7.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import type { SavedItem } from '../inbox/api'
import { setSaved, useSavedMessagesStore } from './savedMessages'
import { matchesSaved } from './savedSearch'

/**
 * The open requests in the order they were sent; answer settles the oldest first.
 */
const answers: ((response: Response) => void)[] = []
const answer = (body: unknown, status = 200) => answers.shift()?.(Response.json(body, { status }))
const isSaved = (hint = false) => useSavedMessagesStore.getState().isSaved('7', hint)
const entry = () => useSavedMessagesStore.getState().ids['7']

beforeEach(() => {
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => answers.push(resolve)))
})
afterEach(() => {
  useSavedMessagesStore.getState().reset()
  // Otherwise a request left open by one test would take the next test's answer.
  answers.length = 0
})

test('a refused change leaves a message as it was known, also when nothing was known of it', async () => {
  const unsaved = setSaved('7', '1', false)
  // The hint says saved, but the change made here already counts, before any answer.
  expect(isSaved(true)).toBe(false)
  answer({ code: 'FORBIDDEN' }, 403)
  await expect(unsaved).rejects.toMatchObject({ code: 'FORBIDDEN' })
  // Both hints come through unchanged, which shows that the failure left no known state behind,
  // not even false.
  expect([isSaved(true), isSaved(false)]).toEqual([true, false])
})

test('saving again keeps note and time until the server answers', async () => {
  useSavedMessagesStore
    .getState()
    .apply({ messageId: '7', channelId: '1', saved: true, note: 'sonra', savedAt: '2026-02-01T00:00:00Z' })
  const again = setSaved('7', '1', true)
  expect(entry()).toEqual({ note: 'sonra', savedAt: '2026-02-01T00:00:00Z' })
  answer({ note: 'sunucudan', savedAt: '2026-02-02T00:00:00Z' })
  await again
  expect(entry()?.note).toBe('sunucudan')
})

test('an answer that comes late undoes nothing that came after it', async () => {
  const saved = setSaved('7', '1', true)
  const unsaved = setSaved('7', '1', false)
  // Goes to the save, the older of the two requests.
  answer({ note: null, savedAt: '2026-02-01T00:00:00Z' })
  await saved
  expect(isSaved()).toBe(false)
  // A third change, newer than the open removal, so the refusal that follows must not restore
  // anything.
  handleDispatch('SAVED_MESSAGE_UPDATE', { messageId: '7', channelId: '1', saved: true, note: null, savedAt: null })
  answer({ code: 'INTERNAL' }, 500)
  await expect(unsaved).rejects.toBeDefined()
  expect(isSaved()).toBe(true)
})

test.each([
  ['istanbul', true],
  ['ISIK', true],
  ['  ada  ', true],
  ['kuzey', true],
  ['gizli', false],
])('a search for %s among the saved messages', (search, found) => {
  // Both ışık and ISIK fold to isik. The word between the bars must stay out of reach of the
  // search.
  const item = {
    message: { content: '**ışık** ||gizli||', author: { displayName: 'Ada' } },
    channel: { name: 'genel' },
    community: { name: 'Kuzey' },
    note: 'İstanbul',
  } as unknown as SavedItem
  expect(matchesSaved(item, search)).toBe(found)
})
