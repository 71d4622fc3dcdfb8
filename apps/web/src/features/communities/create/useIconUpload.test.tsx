import type { Attachment } from '@kelva/contract/records'
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { uploadFile } from '../../../core/server/upload'
import { useIconUpload } from './useIconUpload'

vi.mock('../../../core/server/upload', () => ({ uploadFile: vi.fn() }))

const FILE = new File(['x'], 'a.png', { type: 'image/png' })
const CROP = { x: 0, y: 0, width: 9, height: 9, outWidth: 16 }
let uploads: { finish: (attachment: Partial<Attachment>) => void; fail: (error: Error) => void }[]

beforeEach(() => {
  uploads = []
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => `blob:${uploads.length}`)
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {})
  vi.mocked(uploadFile).mockImplementation(
    () => new Promise((resolve, reject) => uploads.push({ finish: resolve as never, fail: reject })),
  )
})

test('an icon that was removed does not come back when its upload ends', async () => {
  const { result } = renderHook(() => useIconUpload(vi.fn()))
  act(() => result.current.take(FILE, CROP))
  expect(result.current.icon).toEqual({ preview: 'blob:0', progress: 0 })
  act(() => result.current.remove())
  await act(async () => uploads[0]!.finish({ id: '7', url: '/cut.gif' }))
  expect(result.current.icon).toBeNull()
  expect(await result.current.uploaded()).toBeNull()
  expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:0')
})

test('the newest of two icons counts, shown as the server has cropped it', async () => {
  const { result } = renderHook(() => useIconUpload(vi.fn()))
  act(() => result.current.take(FILE))
  act(() => result.current.take(FILE, CROP))
  await act(async () => uploads[1]!.finish({ id: '8', url: '/cut.gif' }))
  await act(async () => uploads[0]!.finish({ id: '7', url: '/old.png' }))
  expect(result.current.icon).toEqual({ preview: '/cut.gif', progress: null })
  expect(await result.current.uploaded()).toBe('8')
})

test('a failed icon is reported, and is not shown as if the community had it', async () => {
  const onFailure = vi.fn()
  const { result } = renderHook(() => useIconUpload(onFailure))
  act(() => result.current.take(FILE))
  const error = new Error('no')
  await act(async () => uploads[0]!.fail(error))
  expect(onFailure).toHaveBeenCalledExactlyOnceWith(error)
  expect(result.current.icon).toBeNull()
  expect(await result.current.uploaded()).toBeNull()
})
