/*
 * Checks the image field together with useUploads when uploads overlap or are dropped halfway.
 * Editor plays the form: it holds the value and prints waits during an upload, otherwise the value
 * as JSON. The uploads are replaced by promises that the test ends by file name, which lets it
 * choose the order in which they finish.
 */
import type { Attachment } from '@kelva/contract/records'
import { ToastProvider } from '@kelva/ui'
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import * as server from '../../../core/server/upload'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { StorefrontImageField } from './StorefrontImageField'
import { useUploads } from './useUploads'
import type { ImageFieldValue } from './values'

beforeAll(() => ensureNamespaces(['staff']))

function Editor() {
  const [value, setValue] = useState<ImageFieldValue>(null)
  const { isUploading, onBusy } = useUploads()
  // The const assertion keeps banner a literal type; as a plain string it would not fit a purpose
  // limited to certain words.
  const field = { label: 'Görsel', purpose: 'banner', current: '/eski.png', value, onChange: setValue, onBusy } as const
  return (
    <>
      <StorefrontImageField {...field} />
      <output>{isUploading ? 'waits' : JSON.stringify(value)}</output>
    </>
  )
}

/** Uploads that end when the test says so, or when they are cancelled. */
function holdUploads() {
  const ends: Record<string, () => void> = {}
  vi.spyOn(server, 'uploadFile').mockImplementation(
    ({ name }, _, { signal } = {}) =>
      new Promise<Attachment>((resolve, reject) => {
        // The file name becomes the id, so the printed value tells which upload won.
        ends[name] = () => resolve({ id: name } as Attachment)
        // A cancelled upload rejects at once. A promise settles a single time, so ending it
        // afterwards changes nothing.
        signal?.addEventListener('abort', () => reject(signal.reason))
      }),
  )
  // The async act lets the state changes that follow the upload finish before the test reads the
  // screen.
  return (name: string) => act(async () => ends[name]?.())
}

test('the newest picture is saved, and nothing can be saved during its upload', async () => {
  const end = holdUploads()
  render(
    <ToastProvider>
      <Editor />
    </ToastProvider>,
  )
  const pick = (name: string) =>
    userEvent.upload(
      screen.getByLabelText('Görsel', { selector: 'input' }),
      new File(['x'], name, { type: 'image/png' }),
    )
  const saved = () => screen.getByRole('status', { name: '' }).textContent

  // The second file is picked while the first is still uploading. The end of a must neither stop
  // the waiting nor become the value.
  await pick('a')
  await pick('b')
  await end('a')
  expect(saved()).toBe('waits')
  await end('b')
  expect(saved()).toBe('{"id":"b","name":"b"}')

  // Removing the picture during its upload must last: the late end of c does not bring it back,
  // and the cancellation is not shown as an error.
  await pick('c')
  await userEvent.click(screen.getByRole('button', { name: 'Görseli kaldır' }))
  await end('c')
  expect(saved()).toBe('{"id":null,"name":""}')
  expect(screen.queryByRole('alert')).toBeNull()
})
