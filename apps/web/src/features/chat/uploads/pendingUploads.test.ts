import type { Attachment, User } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ApiError } from '../../../core/server/api'
import * as upload from '../../../core/server/upload'
import * as requests from './api'
import { usePendingUploadStore } from './pendingUploads'

vi.mock('./api')
vi.mock('../../../core/server/upload', async (original) => ({
  ...(await original<typeof upload>()),
  putBytes: vi.fn(),
}))

const server = vi.mocked(requests)
const putBytes = vi.mocked(upload.putBytes)
const store = () => usePendingUploadStore.getState()
const entries = () => store().byChannel.c ?? []
const settled = () => vi.advanceTimersByTimeAsync(0)

const file = (name = 'a.txt', size = 3) => new File([new Uint8Array(size)], name, { type: 'text/plain' })
const attachment = (fields: Partial<Attachment> = {}): Attachment => ({
  id: '7',
  filename: 'a.txt',
  size: 3,
  contentType: 'text/plain',
  url: null,
  status: 'UPLOADING',
  ...fields,
})

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers()
  store().consume('c')
  server.declareAttachment.mockImplementation(async () => ({
    upload: { url: 'https://files.test/7', headers: {} },
    attachment: attachment(),
  }))
  server.completeAttachment.mockResolvedValue(attachment({ status: 'READY' }))
  server.deleteAttachment.mockResolvedValue()
  putBytes.mockResolvedValue()
  return () => vi.useRealTimers()
})

test('only as many files as a message may have are taken, and none that is refused', async () => {
  expect(
    store().add(
      'c',
      Array.from({ length: 9 }, () => file()),
    ),
  ).toEqual([])
  expect(store().add('c', [file(), file(), file()])).toEqual(['LIMIT'])
  expect(entries()).toHaveLength(10)
  store().consume('c')
  expect(store().add('c', [file('virus.exe'), file('empty.txt', 0), file('')])).toEqual([
    'Çalıştırılabilir dosyalar yüklenemez.',
    'Dosya çok büyük (en fazla 25 MB).',
  ])
  expect(entries()).toMatchObject([{ name: 'dosya' }])
  await settled()
  expect(entries()).toMatchObject([{ status: 'ready', progress: null }])
})

test('the server may take its time, but not for ever', async () => {
  server.completeAttachment.mockResolvedValue(attachment())
  server.fetchAttachment.mockRejectedValueOnce(new Error('cut')).mockResolvedValue(attachment())
  store().add('c', [file()])
  await vi.advanceTimersByTimeAsync(119_000)
  expect(entries()).toMatchObject([{ status: 'processing', progress: 100 }])
  await vi.advanceTimersByTimeAsync(2000)
  expect(entries()).toMatchObject([{ status: 'failed', error: 'timeout', retryable: true }])

  store().retry('c', entries()[0]!.localId)
  await settled()
  expect(server.deleteAttachment).toHaveBeenCalledWith('7')
  store().applyAttachment(attachment({ status: 'FAILED', failureReason: 'bozuk' }))
  expect(entries()).toMatchObject([{ status: 'failed', error: 'bozuk', retryable: false }])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(entries()).toMatchObject([{ error: 'bozuk' }])
})

test.each([
  ['a refusal is final', new ApiError(413, 'TOO_LARGE', 'Çok büyük'), 'Çok büyük', false],
  ['too many requests are not', new ApiError(429, 'RATE_LIMITED', 'Yavaş'), 'Yavaş', true],
  ['a cut connection is not', new ApiError(0, 'NETWORK', 'Koptu'), 'Koptu', true],
])('%s', async (_, failure, error, retryable) => {
  putBytes.mockRejectedValueOnce(failure)
  store().add('c', [file()])
  await settled()
  expect(entries()).toMatchObject([{ status: 'failed', error, retryable, progress: null }])
})

test('a spoiler mark uploads the file again, and the old upload has no say any more', async () => {
  let finishFirst!: () => void
  const firstTransfer = new Promise<void>((resolve) => {
    finishFirst = resolve
  })
  putBytes.mockReturnValueOnce(firstTransfer)
  store().add('c', [file()])
  await settled()
  store().toggleSpoiler('c', entries()[0]!.localId)
  expect(putBytes.mock.calls[0]![3]!.aborted).toBe(true)
  await settled()
  finishFirst()
  await settled()
  expect(server.declareAttachment).toHaveBeenLastCalledWith(expect.objectContaining({ spoiler: true }))
  expect(server.completeAttachment).toHaveBeenCalledTimes(1)
  expect(entries()).toMatchObject([{ status: 'ready', spoiler: true }])
})

test('what is declared after its removal is deleted on the server; sent files stay there', async () => {
  store().add('c', [file()])
  store().remove('c', entries()[0]!.localId)
  await settled()
  expect(server.deleteAttachment).toHaveBeenCalledTimes(1)
  expect(putBytes).not.toHaveBeenCalled()

  store().add('c', [file()])
  await settled()
  store().consume('c')
  expect(store().byChannel).toEqual({})
  expect(server.deleteAttachment).toHaveBeenCalledTimes(1)
})

test('files that wait for a message go with the person who chose them', async () => {
  const signIn = (id: string) => applySession({ accessToken: id, user: { id } as User })
  signIn('1')
  store().add('c', [file()])
  await settled()
  signIn('1')
  expect(entries()).toHaveLength(1)
  signIn('2')
  expect(entries()).toEqual([])
})
