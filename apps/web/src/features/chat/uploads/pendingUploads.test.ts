/*
 * Checks the files waiting for a message with only `uploadFile` mocked, so the real validation
 * rules still apply. By default the mock declares an attachment and succeeds; single tests make
 * one call fail, hang or declare late. Time is faked, and `settled` lets finished promises take
 * effect without moving the clock.
 */
import type { Attachment, User } from '@kelva/contract/records'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import * as uploading from '../../../core/server/upload'
import { usePendingUploadStore } from './pendingUploads'

vi.mock('../../../core/server/upload', async (original) => ({
  ...(await original<typeof uploading>()),
  uploadFile: vi.fn(),
}))

const uploadFile = vi.mocked(uploading.uploadFile)
let deleted: MockInstance
const store = () => usePendingUploadStore.getState()
const entries = () => store().byChannel.c ?? []
const settled = () => vi.advanceTimersByTimeAsync(0)

const file = (name = 'a.txt', size = 3) => new File([new Uint8Array(size)], name, { type: 'text/plain' })
const attachment = { id: '7', status: 'READY' } as Attachment
/**
 * Plays the moment in which the server registers the file, before its upload has ended.
 */
const isDeclared = ([, , options]: Parameters<typeof uploading.uploadFile>) => options!.onDeclared!(attachment)

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers()
  // The store outlives each test, so the list is emptied here. The mock reset drops
  // implementations too, hence the default is set again below.
  store().consume('c')
  deleted = vi.spyOn(api, 'delete').mockResolvedValue(undefined as never)
  uploadFile.mockImplementation(async (...call) => {
    isDeclared(call)
    return attachment
  })
  return () => vi.useRealTimers()
})

test('only as many files as a message may have are accepted, and none that is refused', async () => {
  expect(
    store().add(
      'c',
      Array.from({ length: 9 }, () => file()),
    ),
  ).toEqual([])
  // Nine of ten places are taken, so one of the three files is accepted and "LIMIT" is reported
  // once for the other two.
  expect(store().add('c', [file(), file(), file()])).toEqual(['LIMIT'])
  expect(entries()).toHaveLength(10)
  store().consume('c')
  // The program and the empty file are refused with one text each. The file without a name is
  // accepted and called "dosya".
  expect(store().add('c', [file('virus.exe'), file('empty.txt', 0), file('')])).toEqual([
    'Çalıştırılabilir dosyalar yüklenemez.',
    'Dosya çok büyük (en fazla 25 MB).',
  ])
  expect(entries()).toMatchObject([{ file: { name: 'dosya' } }])
  await settled()
  expect(entries()).toMatchObject([{ status: 'ready', progress: null, attachment }])
})

test.each([
  ['a refusal is final', new ApiError(413, 'TOO_LARGE', 'Çok büyük'), false],
  ['a file that cannot be read stays so', new ApiError(422, 'UPLOAD_FAILED', 'Bozuk'), false],
  ['too many requests may pass', new ApiError(429, 'RATE_LIMITED', 'Yavaş'), true],
  ['a server that takes too long may be quicker', new ApiError(408, 'UPLOAD_TIMEOUT', 'Yavaş'), true],
  ['a cut connection may come back', new ApiError(0, 'NETWORK', 'Koptu'), true],
])('%s', async (_, failure, retryable) => {
  uploadFile.mockImplementationOnce(async (...call) => {
    isDeclared(call)
    throw failure
  })
  store().add('c', [file()])
  await settled()
  expect(entries()).toMatchObject([{ status: 'failed', retryable, progress: null }])
  useGatewayStore.setState({ connection: 'connected' })
  // The change in the gateway store ends the wait for the next chance. The clock has not moved, so
  // the entry is still young enough to be retried.
  useGatewayStore.getState().reset()
  await settled()
  expect(entries()).toMatchObject([{ status: retryable ? 'ready' : 'failed' }])
  // A retry first deletes the attachment declared by the failed try. A final failure starts no
  // retry and so deletes nothing.
  expect(deleted).toHaveBeenCalledTimes(retryable ? 1 : 0)
})

test('a spoiler mark uploads the file again, and the old upload changes nothing any more', async () => {
  let finishFirst!: (attachment: Attachment) => void
  // The first upload stays open until `finishFirst`, so the mark is toggled while it runs.
  uploadFile.mockReturnValueOnce(new Promise((resolve) => (finishFirst = resolve)))
  store().add('c', [file()])
  store().toggleSpoiler('c', entries()[0]!.localId)
  const [[, , first], [, , second]] = uploadFile.mock.calls as [
    Parameters<typeof uploadFile>,
    Parameters<typeof uploadFile>,
  ]
  expect([first?.signal?.aborted, second?.signal?.aborted, second?.spoiler]).toEqual([true, false, true])
  await settled()
  // Progress and result of the replaced run come late. Neither may reach the entry, which already
  // holds attachment 7.
  first?.onProgress?.(50)
  finishFirst({ ...attachment, id: '6' })
  await settled()
  expect(entries()).toMatchObject([{ status: 'ready', progress: null, spoiler: true, attachment }])
})

test('a file that the server registers after its removal is deleted there; sent files stay', async () => {
  let declare!: () => void
  uploadFile.mockImplementationOnce((...call) => {
    declare = () => isDeclared(call)
    return new Promise(() => {})
  })
  store().add('c', [file()])
  store().remove('c', entries()[0]!.localId)
  // No attachment is known yet at removal, so there is nothing to delete. Once the server declares
  // it, the run is no longer current and the attachment is deleted by its id.
  expect(deleted).not.toHaveBeenCalled()
  declare()
  expect(deleted).toHaveBeenCalledExactlyOnceWith('/attachments/7')

  store().add('c', [file()])
  await settled()
  store().consume('c')
  expect(store().byChannel).toEqual({})
  // Still the one deletion from above: consuming leaves the attachment to the sent message.
  expect(deleted).toHaveBeenCalledTimes(1)
})

test('files that wait for a message are dropped when another person signs in', async () => {
  const signIn = (id: string) => applySession({ accessToken: id, user: { id } as User })
  signIn('1')
  store().add('c', [file()])
  await settled()
  // The same user signing in again, as with a new token, keeps the list; only another id empties
  // it.
  signIn('1')
  expect(entries()).toHaveLength(1)
  signIn('2')
  expect(entries()).toEqual([])
})
