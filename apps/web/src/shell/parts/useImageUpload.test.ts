import type { Attachment } from '@kelva/contract/records'
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { uploadFile } from '../../core/server/upload'
import { useImageUpload } from './useImageUpload'

vi.mock('../../core/server/upload', () => ({ uploadFile: vi.fn() }))

test.each([
  ['one that waits for a save ends with its screen', false],
  ['one that is saved at once arrives although the user has gone on', true],
])('%s', async (_, outlivesScreen) => {
  let arrive = (_: Attachment) => {}
  vi.mocked(uploadFile).mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  const onSent = vi.fn()
  const texts = { tooLarge: String, unsupported: () => '', failed: String }
  const { result, unmount } = renderHook(() => useImageUpload('icon', texts, onSent, outlivesScreen))
  const sent = result.current.send(new File([], 'a.png'), { x: 0, y: 0, width: 1, height: 1, outWidth: 1 })
  unmount()
  arrive({ id: '7', url: '/a.png' } as Attachment)
  await sent
  expect(onSent.mock.calls).toEqual(outlivesScreen ? [[{ kind: 'set', attachmentId: '7', preview: '/a.png' }]] : [])
})
