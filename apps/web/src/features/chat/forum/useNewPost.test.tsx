/*
 * Plays through a post whose dialog is closed while the request is open, with api.post replaced by
 * promises that the test settles by hand. A second dialog for the same forum must pick up the
 * pending post, survive its failure, and send it again under the same nonce. The steps build on
 * each other: the state of posts under way lives in the module and outlasts either dialog.
 */
import type { Thread } from '@kelva/contract/records'
import { ToastProvider } from '@kelva/ui'
import { act, renderHook } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { beforeAll, expect, test, vi } from 'vitest'
import { channelOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { loadForumDraft, saveForumDraft } from './forumStorage'
import { useNewPost } from './useNewPost'

beforeAll(() => ensureNamespaces(['threads']))

const forum = channelOf('10', '11', { type: 'FORUM' })
const draft = { title: 'Harita', tags: [], body: 'Nerede?' }

const Page = ({ children }: { children: ReactNode }) => (
  <MemoryRouter>
    <ToastProvider>{children}</ToastProvider>
  </MemoryRouter>
)

/**
 * Each call mounts a dialog of its own with its own onClose, so the test can tell which of the two
 * was closed.
 */
function openDialog() {
  const onClose = vi.fn()
  const options = { communityId: '10', forum, uploadKey: 'post:11', onPosted: vi.fn(), onClose }
  return { ...renderHook(() => useNewPost(options), { wrapper: Page }), onClose }
}

test('a post that was left on its way is not written again, neither meanwhile nor after a lost answer', async () => {
  const answers: { resolve: (thread: Thread) => void; reject: (error: Error) => void }[] = []
  // Each call leaves its resolve and reject in answers, in the order of the calls: answers[0] is
  // the first attempt, answers[1] the retry.
  const post = vi
    .spyOn(api, 'post')
    .mockImplementation(
      () => new Promise((resolve, reject) => void answers.push({ resolve: resolve as never, reject })),
    )
  const nonces = () => post.mock.calls.map(([, body]) => (body as { message: { nonce: string } }).message.nonce)

  saveForumDraft(forum.id, draft)
  const left = openDialog()
  act(() => left.result.current.send(draft, []))
  // Unmounting does not cancel the request; its promise stays registered for the forum.
  left.unmount()
  const back = openDialog()
  expect(back.result.current.isSending).toBe(true)
  // This send must do nothing, as the first post has no answer yet.
  act(() => back.result.current.send(draft, []))
  expect(post).toHaveBeenCalledOnce()

  // Stands for a lost answer: the post may or may not exist by now, so the dialog stays open and
  // can send again.
  await act(async () => answers[0]!.reject(new ApiError(0, 'NETWORK', '')))
  expect(back.result.current.isSending).toBe(false)
  expect(back.onClose).not.toHaveBeenCalled()
  act(() => back.result.current.send(draft, []))
  // Exactly two requests were made, and the retry carries the nonce of the first.
  expect(nonces()).toEqual([nonces()[0], nonces()[0]])

  await act(async () => answers[1]!.resolve({ id: '12' } as Thread))
  expect(back.onClose).toHaveBeenCalledOnce()
  // The dialog that was left must not act on the answer, even though its send began the post.
  expect(left.onClose).not.toHaveBeenCalled()
  expect(loadForumDraft(forum.id).title).toBe('')
})
