// Loaded on demand by the page, and here beforehand: a busy machine may need longer than a test waits.
import '@kelva/ui/overlays/kit'
import './FeedbackDialog'
import type { Attachment } from '@kelva/contract/records'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../core/server/api'
import * as upload from '../../core/server/upload'
import { useVoiceSessionStore } from '../../core/voice/session'
import { openApp } from '../testApp'
import { FeedbackHost } from './FeedbackHost'
import { closeFeedback, openFeedback, useFeedbackStore } from './feedback'

// The spy option keeps the real functions, so the file check runs as it does in the page, while
// single tests can still replace uploadFile.
vi.mock('../../core/server/upload', { spy: true })

const sendButton = () => screen.getByRole<HTMLButtonElement>('button', { name: 'Gönder' })
const messageField = () => screen.findByRole<HTMLTextAreaElement>('textbox', { name: 'Mesajın' })
const bubble = () => screen.queryByRole('region', { name: 'Geri bildirim' })
/**
 * The input is hidden and has no role to find it by. Firing the event directly also passes over
 * its accept list, so a PDF can reach the check.
 */
const chooseFile = (file: File) =>
  fireEvent.change(document.querySelector('input[type=file]')!, { target: { files: [file] } })

beforeEach(() => {
  // The answer has no enabled field, and just an explicit false turns feedback off, so the bubble
  // is offered.
  vi.stubGlobal('fetch', async () => Response.json({ feedback: {} }))
  // Vitest runs the returned function after each test. Closing the dialog changes a store that
  // mounted components read, hence act.
  return () => {
    act(closeFeedback)
    vi.unstubAllGlobals()
  }
})

test('the bubble makes room for a stream, and goes away when told to', async () => {
  await openApp(<FeedbackHost />)
  await waitFor(() => expect(bubble()).not.toBeNull())
  // Connected and sharing together hide the bubble; the next change brings it back so that its
  // close button can be clicked.
  act(() => useVoiceSessionStore.setState({ status: 'connected', sharing: true }))
  expect(bubble()).toBeNull()
  act(() => useVoiceSessionStore.setState({ status: 'idle', sharing: false }))
  await userEvent.click(screen.getByRole('button', { name: 'Bu oturum için gizle' }))
  expect([bubble(), sessionStorage.getItem('kelva.feedback.hidden')]).toEqual([null, '1'])
  // The store outlives a test, and session storage is read only when its module loads, so the flag
  // is reset here by hand.
  act(() => useFeedbackStore.setState({ hidden: false }))
})

test('a message is sent trimmed, with where it was written; a failure keeps it', async () => {
  // Fails the first send only; the second gets its own answer below.
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(500, 'INTERNAL', 'Olmadı.'))
  await openApp(<FeedbackHost />, '/messages/5')
  act(openFeedback)
  const field = await messageField()
  // Six characters with the spaces but four without, which is too short. The five of the next word
  // are enough.
  fireEvent.change(field, { target: { value: ' Olur ' } })
  expect(sendButton().disabled).toBe(true)
  fireEvent.change(field, { target: { value: ' Olmuş ' } })
  await userEvent.click(sendButton())
  expect((await screen.findByText('Olmadı.')).textContent).toBeTruthy()
  // The field keeps the spaces as typed, since trimming applies only to the copy that is sent.
  expect(field.value).toBe(' Olmuş ')

  post.mockResolvedValueOnce(undefined as never)
  await userEvent.click(sendButton())
  await screen.findByText('Teşekkürler!')
  // BUG is the kind chosen at the start. The last call is the one checked, as the failed send made
  // one too.
  expect(post).toHaveBeenLastCalledWith('/feedback', {
    kind: 'BUG',
    message: 'Olmuş',
    context: expect.objectContaining({ appVersion: '0.1.0+test', platform: 'web', locale: 'tr' }),
  })
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a picture is checked first, holds the message back while it travels, and is given up with the dialog', async () => {
  // This promise never settles, which keeps the upload running until the dialog goes.
  const transfer = vi.mocked(upload.uploadFile).mockReturnValue(new Promise<Attachment>(() => {}))
  await openApp(<FeedbackHost />)
  act(openFeedback)
  // A fired change event isn't held back by maxLength, so the cut from 2500 to 2000 characters
  // comes from the field's own handler.
  fireEvent.change(await messageField(), { target: { value: 'a'.repeat(2500) } })
  expect((await messageField()).value).toHaveLength(2000)

  chooseFile(new File(['%PDF'], 'a.pdf', { type: 'application/pdf' }))
  await screen.findByText('PNG, JPEG ya da WebP bir görsel seç (en fazla 10 MB).')
  // The refused file never reached uploadFile and left progress at null, so the message can still
  // be sent.
  expect([transfer.mock.calls.length, sendButton().disabled]).toEqual([0, false])

  // Progress is set to 0 before the transfer begins, so the text appears although the mock reports
  // nothing.
  chooseFile(new File(['png'], 'a.png', { type: 'image/png' }))
  await screen.findByText('Yükleniyor… %0')
  expect(sendButton().disabled).toBe(true)
  await userEvent.click(screen.getByRole('button', { name: 'Vazgeç' }))
  // Cancelling unmounts the dialog, whose cleanup aborts the controller; its signal was in the
  // third argument of uploadFile.
  expect(transfer.mock.calls[0]?.[2]?.signal?.aborted).toBe(true)
})
