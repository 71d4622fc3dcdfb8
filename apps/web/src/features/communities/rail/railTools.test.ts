/*
 * Checks how the rail shows changes before they are saved, and which layout remains after answers,
 * failures and gateway events. The API verbs are replaced by one function that queues each
 * request, so a test settles them by hand in whatever order it needs. Writes go through the
 * functions of railTools into the real store, and `shown` reads the result back. Since the store
 * and the count of pending writes are shared by the tests, each test has to settle every request
 * it causes.
 */
import type { RailLayout } from '@kelva/contract/railLayout'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { railToastRef } from '../../../core/communities/folders'
import { loadUiPrefs } from '../../../core/frame/uiPrefs'
import { handleDispatch } from '../../../core/gateway/gateway'
import { communityOf, readyOf, settingsOf } from '../../../core/realtime/fixtures'
import { pendingRailWrites, useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { currentLayout, dissolveFolder, drop, patchFolder, saveLayout, step } from './railTools'

const toast = vi.fn()
const FOLDER = { id: '9', name: 'Okul', color: null, communityIds: ['3'] }

/** Every request waits here until the test answers it. */
let requests: { body: unknown; answer: (layout?: RailLayout) => void; fail: (error?: Error) => void }[]

// The store is filled anew with communities 1, 2 and 3, of which 3 lies in folder 9, so a test
// starts from the order '123'.
beforeEach(() => {
  requests = []
  const send = (_path: string, body?: unknown) =>
    new Promise<never>((resolve, reject) =>
      requests.push({
        body,
        // Without an argument the answer repeats the request body, like a server that accepts the
        // layout unchanged.
        answer: (layout = body as RailLayout) => resolve(layout as never),
        fail: (error = new ApiError(500, 'SERVER', 'Sunucu hatası')) => reject(error),
      }),
    )
  for (const verb of ['put', 'patch', 'delete'] as const) vi.spyOn(api, verb).mockImplementation(send)
  railToastRef.current = toast
  toast.mockClear()
  const communities = ['1', '2', '3'].map((id) => communityOf(id))
  useGatewayStore
    .getState()
    .apply('READY', readyOf({ communities, settings: settingsOf({ communityFolders: [FOLDER] }) }))
})
// A write left open would keep the count above 0, and the next test's gateway events would be held
// back.
afterEach(() => expect(pendingRailWrites.pending).toBe(0))

const order = (...ids: string[]): RailLayout => ({ order: ids, folders: [FOLDER] })
const shown = () => currentLayout().order.join('')

test('a change is shown at once, and the newest answer wins over an older one that comes late', async () => {
  const first = saveLayout(order('2', '1', '3'))
  const second = saveLayout(order('3', '2', '1'))
  expect(shown()).toBe('321')
  requests[1]!.answer()
  await second
  // The older write is no longer the latest, so its answer changes nothing on the rail, yet its
  // own promise still resolves to true.
  requests[0]!.answer()
  expect(await first).toBe(true)
  expect(shown()).toBe('321')
})

test('when every one of several writes fails, the rail shows what the server has', async () => {
  const writes = [saveLayout(order('2', '1', '3')), saveLayout(order('3', '2', '1'))]
  requests[1]!.fail()
  // The failure of the newer write has put '213' back, which was never saved. Only when no write
  // is pending does the rail return to the confirmed '123'.
  requests[0]!.fail()
  expect(await Promise.all(writes)).toEqual([false, false])
  expect(shown()).toBe('123')
  expect(toast).toHaveBeenCalledWith(expect.objectContaining({ tone: 'error', id: 'rail-save', sub: 'Sunucu hatası' }))
})

test('a failure returns to the write before it, once that one is saved', async () => {
  const writes = [saveLayout(order('2', '1', '3')), saveLayout(order('3', '2', '1'))]
  requests[1]!.fail()
  await writes[1]
  expect(shown()).toBe('213')
  requests[0]!.answer()
  await writes[0]
  expect(shown()).toBe('213')
})

test('a write that succeeded stays, although its answer was lost', async () => {
  const write = saveLayout(order('2', '1', '3'))
  // The event makes '213' the confirmed layout. The failure first restores '123', then the end of
  // the last write applies the confirmed one.
  handleDispatch('RAIL_LAYOUT_UPDATE', order('2', '1', '3'))
  requests[0]!.fail(new ApiError(0, 'NETWORK', 'Bağlantı yok'))
  await write
  expect(shown()).toBe('213')
})

test('changes of other devices wait while a write is pending', async () => {
  const write = saveLayout(order('2', '1', '3'))
  handleDispatch('RAIL_LAYOUT_UPDATE', order('1', '2', '3'))
  expect(shown()).toBe('213')
  requests[0]!.answer()
  await write
  handleDispatch('RAIL_LAYOUT_UPDATE', order('3', '1', '2'))
  expect(shown()).toBe('312')
})

test('a change without effect is not sent', async () => {
  expect(await patchFolder('9', { name: 'Okul', color: null })).toBe(true)
  expect(await drop('c:1', { kind: 'insert', folderId: null, before: 'c:2' })).toBe(true)
  expect(await step('c:1', -1)).toBeNull()
  expect(requests).toHaveLength(0)
})

test('two communities make an open folder, and a step returns the new place', async () => {
  const made = drop('c:2', { kind: 'combine', communityId: '1' })
  const folder = currentLayout().folders[0]!
  expect(folder.communityIds).toEqual(['1', '2'])
  expect(loadUiPrefs().openFolders).toContain(folder.id)
  requests[0]!.answer()
  await made
  expect(await step('c:2', -1)).toEqual({ name: 'Community 2', position: 1, folder: 'Community 2, Community 1' })
  requests[1]!.answer()
  const gone = dissolveFolder(folder.id)
  expect(shown()).toBe('213')
  expect(loadUiPrefs().openFolders).not.toContain(folder.id)
  // The newest write counts as failed if its answer has no `order` and `folders`, so a whole
  // layout is given here.
  requests[2]!.answer(order('2', '1', '3'))
  await gone
})
