import type { Attachment } from '@kelva/contract/records'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../gateway/gateway'
import { API_BASE_URL } from '../host/config'
import { api } from './api'
import { normalizeContentType, type UploadPurpose, uploadFile, validateUpload } from './upload'

const MIB = 1024 * 1024

test.each([
  ['setup.EXE', 1, 'text/plain', 'message', 'BLOCKED'],
  ['setup.exe ', 1, '', 'message', 'BLOCKED'],
  ['SETUP.MSI', 1, '', 'board', 'BLOCKED'],
  ['a.appref-ms', 1, '', 'message', 'BLOCKED'],
  ['innocent.txt', 1, 'application/x-msdownload', 'message', 'BLOCKED'],
  ['source.tar.gz', 1, 'no type', 'message', undefined],
  ['me.png', 1, '', 'avatar', 'UNSUPPORTED_TYPE'],
  ['me.jpg', 1, 'Image/JPG; charset=x', 'avatar', undefined],
  ['empty.png', 0, 'image/png', 'avatar', 'TOO_LARGE'],
])('%s of %i bytes and type "%s" as %s: %s', (filename, size, contentType, purpose, code) => {
  expect(validateUpload({ filename, size, contentType, purpose: purpose as UploadPurpose })).toMatchObject(
    code ? { ok: false, code } : { ok: true, contentType: normalizeContentType(contentType) },
  )
})

test('the error for a file that is too large shows the limit in whole megabytes', () => {
  const message = (size: number, purpose: UploadPurpose) =>
    validateUpload({ filename: 'a.png', size, contentType: 'image/png', purpose })
  expect(message(300_000, 'emoji')).toMatchObject({ message: 'Dosya çok büyük (en fazla 1 MB).' })
  expect(message(26 * MIB, 'message')).toMatchObject({ message: 'Dosya çok büyük (en fazla 25 MB).' })
})

/** Replaces the browser's request object and answers when the test says so. */
class FakeRequest {
  static last: FakeRequest
  upload: { onprogress?: (event: Partial<ProgressEvent>) => void } = {}
  headers: Record<string, string> = {}
  status = 0
  url = ''
  onload = () => {}
  onerror = () => {}
  onabort = () => {}
  onloadend = () => {}
  constructor() {
    FakeRequest.last = this
  }
  open(_method: string, url: string) {
    this.url = url
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  send = vi.fn()
  abort() {
    this.onabort()
    this.onloadend()
  }
  answer(status: number) {
    this.status = status
    this.onload()
    this.onloadend()
  }
}

const file = new File(['bytes'], 'me.png', { type: 'image/png' })
const attachment = (status: Attachment['status'], more: Partial<Attachment> = {}) =>
  ({ id: '7', status, ...more }) as Attachment
const soon = () => vi.advanceTimersByTimeAsync(0)

let completed: Attachment
let beforeComplete = () => {}
let putUrl = ''

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
  completed = attachment('UPLOADING')
  putUrl = 'https://files.test/put/7'
  beforeComplete = () => {}
  vi.spyOn(api, 'post').mockImplementation(async (requestPath) => {
    if (requestPath === '/attachments') {
      const headers = { 'Content-Length': '5', host: 'x', 'x-token': 't' }
      return { upload: { url: putUrl, headers }, attachment: { id: '7' } } as never
    }
    beforeComplete()
    return completed as never
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a file is declared, sent with progress and awaited', async () => {
  const progress: number[] = []
  const get = vi.spyOn(api, 'get')
  const upload = uploadFile(file, 'avatar', { onProgress: (percent) => progress.push(percent) })
  await soon()
  const request = FakeRequest.last
  expect([request.url, request.headers]).toEqual([putUrl, { 'x-token': 't' }])
  request.upload.onprogress?.({ lengthComputable: true, loaded: 2, total: 4 })
  request.upload.onprogress?.({ lengthComputable: false, loaded: 3, total: 0 })
  request.upload.onprogress?.({ lengthComputable: true, loaded: 4, total: 4 })
  request.answer(204)
  await soon()
  handleDispatch('ATTACHMENT_UPDATE', attachment('READY', { id: '8' }))
  handleDispatch('ATTACHMENT_UPDATE', attachment('READY', { url: '/done' }))
  expect((await upload).url).toBe('/done')
  expect(progress).toEqual([0, 50, 99, 100])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(get).not.toHaveBeenCalled()
})

test.each([
  ['the bytes are refused', () => FakeRequest.last.answer(413), { code: 'UPLOAD_FAILED', status: 413 }],
  ['the network breaks', () => FakeRequest.last.onerror(), { code: 'NETWORK', status: 0 }],
])('rejects when %s', async (_, fail, error) => {
  const upload = expect(uploadFile(file, 'avatar')).rejects.toMatchObject(error)
  await soon()
  fail()
  await upload
})

test('on the page’s own origin the bytes go without its cookies', async () => {
  putUrl = `${API_BASE_URL}/put/7`
  const fetch = vi.fn(async (_address: string, _init: RequestInit) => new Response(null, { status: 413 }))
  vi.stubGlobal('fetch', fetch)
  await expect(uploadFile(file, 'avatar')).rejects.toMatchObject({ code: 'UPLOAD_FAILED', status: 413 })
  expect(fetch).toHaveBeenCalledExactlyOnceWith(
    `${API_BASE_URL}/put/7`,
    expect.objectContaining({ method: 'PUT', credentials: 'omit', headers: [['x-token', 't']] }),
  )
})

test('polls when no event comes, and gives up after its time', async () => {
  const get = vi
    .spyOn(api, 'get')
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(completed as never)
  const upload = expect(uploadFile(file, 'avatar', { timeoutMs: 4000 })).rejects.toMatchObject({
    code: 'UPLOAD_TIMEOUT',
  })
  await soon()
  FakeRequest.last.answer(200)
  await vi.advanceTimersByTimeAsync(20_000)
  await upload
  expect(get).toHaveBeenCalledTimes(3)
})

test('reports why the server could not read the file', async () => {
  const upload = expect(uploadFile(file, 'avatar')).rejects.toMatchObject({ status: 422, message: 'Bozuk' })
  await soon()
  FakeRequest.last.answer(200)
  await soon()
  handleDispatch('ATTACHMENT_UPDATE', attachment('FAILED', { failureReason: 'Bozuk' }))
  await upload
})

test.each(['while the bytes go out', 'while the upload is being completed', 'while waiting'])(
  'can be cancelled %s',
  async (when) => {
    const controller = new AbortController()
    const upload = expect(uploadFile(file, 'avatar', { signal: controller.signal })).rejects.toMatchObject({
      code: 'ABORTED',
    })
    await soon()
    if (when === 'while the bytes go out') controller.abort()
    else {
      if (when !== 'while waiting') beforeComplete = () => controller.abort()
      FakeRequest.last.answer(200)
      await soon()
      controller.abort()
    }
    await upload
  },
)
