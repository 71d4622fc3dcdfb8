/*
 * Renders the composer for real over mocked requests and checks what typing, pasting and refusals
 * do to the box, the stored draft, the message list and the requests. The hook before each test
 * prepares the texts, the stores with one community and its member Ece, and a request that accepts
 * what it gets. A test that needs a refusal replaces the next answer only, so a later send in the
 * same test succeeds again.
 */
import type { MessageDraft } from '@kelva/contract/records'
import { ToastProvider } from '@kelva/ui'
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { loadDraft, saveDraft } from '../../../core/messages/drafts'
import { serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import { communityOf, memberOf, readyOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { fetchGifSwitch } from '../emoji/api'
import * as messageRequests from '../messages/api'
import { useMessageStore } from '../messages/messageStore'
import { usePendingUploadStore } from '../uploads/pendingUploads'
import { conversationPermissions } from '../view/permissions'
import { ChatComposer, type ChatComposerProps, type ReplyTarget } from './ChatComposer'

// Vitest lifts these calls above the imports, so the composer gets the mocked requests too,
// although it is imported earlier in the text.
vi.mock('../messages/api')
vi.mock('../emoji/api')

const CHANNEL = '100'
const ECE = userOf('7', { displayName: 'Ece', username: 'ece' })
/**
 * This changes only the type; the function is the same mock that the composer calls.
 */
const createMessage = vi.mocked(messageRequests.createMessage)

/**
 * Looked up at each call, so it finds the present box after a second render too. It throws when
 * there is more than one textbox.
 */
const box = () => screen.getByRole<HTMLTextAreaElement>('textbox')
const items = () => useMessageStore.getState().channels[CHANNEL]?.items ?? []
/**
 * The drafts in the order of the calls, refused ones included.
 */
const sent = (): MessageDraft[] => createMessage.mock.calls.map(([, draft]) => draft)

beforeEach(async () => {
  // This comes first, since it would also take away the answers that are set below.
  vi.resetAllMocks()
  vi.mocked(fetchGifSwitch).mockResolvedValue(false)
  await ensureNamespaces(['chat'])
  useMessageStore.getState().reset()
  usePendingUploadStore.getState().consume(CHANNEL)
  const community = communityOf('5')
  // The community comes with READY, before the chunk that adds a member to it.
  useGatewayStore.getState().apply('READY', readyOf({ users: [ECE], communities: [community] }))
  useGatewayStore.getState().apply('COMMUNITY_MEMBERS_CHUNK', { communityId: '5', members: [memberOf('5', ECE)] })
  // Repeats the content and nonce of the request, as an accepted message.
  createMessage.mockImplementation(async (channelId, { content, nonce }) =>
    serverMessage(900, { channelId, content, nonce }),
  )
})

/**
 * Keeps the reply as a parent of the composer does, so that sending can take it away and a refusal
 * can bring it back. The given props are spread last and win over the defaults, even one given as
 * undefined.
 */
function Conversation({ answered, ...props }: Partial<ChatComposerProps> & { answered?: ReplyTarget }) {
  const [reply, setReply] = useState(answered ?? null)
  return (
    <ToastProvider>
      <ChatComposer
        channelId={CHANNEL}
        channelName="genel"
        communityId="5"
        perms={conversationPermissions(false)}
        slowmodeExempt={false}
        blocked={false}
        dmRecipients={[]}
        reply={reply}
        onReplyChange={setReply}
        onEditLast={() => {}}
        onMarkRead={() => {}}
        onSent={() => {}}
        {...props}
      />
    </ToastProvider>
  )
}

test('a picked name is sent as a mention, a typed one as text, and nothing twice', async () => {
  render(<Conversation />)
  await userEvent.type(box(), '@ece ve @ec')
  expect(screen.getByRole('option').textContent).toContain('Ece')
  await userEvent.keyboard('{Enter}')
  expect(box().value).toBe('@ece ve @Ece ')
  expect(createMessage).not.toHaveBeenCalled()
  // The first Enter empties the box at once, so the second has nothing to send. The space that the
  // suggestion left at the end is trimmed.
  await userEvent.keyboard('{Enter}{Enter}')
  expect(sent()).toMatchObject([{ content: '@ece ve <@7>' }])
  expect(box().value).toBe('')
  expect(loadDraft(CHANNEL).text).toBe('')
})

test('what was written is there again after a visit elsewhere, the last word and mentions included', async () => {
  const { unmount } = render(<Conversation />)
  await userEvent.type(box(), 'selam')
  unmount()
  // Nothing waits between typing and unmounting, so the unmount itself must store the last
  // letters.
  expect(loadDraft(CHANNEL).text).toBe('selam')
  saveDraft(CHANNEL, { text: 'selam @Ece', map: { '@Ece': '<@7>' } })
  render(<Conversation />)
  fireEvent.keyDown(box(), { key: 'Enter' })
  expect(sent()).toMatchObject([{ content: 'selam <@7>' }])
})

test('a text that another tab has sent leaves the box, something else stays', async () => {
  const key = `kelva.draft.${CHANNEL}`
  // A browser tells only the other tabs of a change in the storage, so the event is made by hand
  // after the removal, with the old value read before it.
  const sendElsewhere = () => {
    const oldValue = localStorage.getItem(key)
    localStorage.removeItem(key)
    fireEvent(window, new StorageEvent('storage', { key, oldValue, newValue: null }))
  }
  saveDraft(CHANNEL, { text: 'selam', map: {} })
  render(<Conversation />)
  // The stored text grows after the box was rendered, and its removal must still empty the box.
  saveDraft(CHANNEL, { text: 'selam millet', map: {} })
  sendElsewhere()
  expect(box().value).toBe('')
  await userEvent.type(box(), 'bir de')
  // As a phone's browser may end a page, without a pause.
  fireEvent(window, new Event('pagehide'))
  expect(loadDraft(CHANNEL).text).toBe('bir de')
  // The text removed elsewhere is now another one than the box holds, so the box keeps its own.
  saveDraft(CHANNEL, { text: 'başka', map: {} })
  sendElsewhere()
  expect(box().value).toBe('bir de')
})

const slowdown = () => new ApiError(429, 'SLOWMODE', 'Yavaş mod açık.', undefined, 30)

test('a message refused by slow mode returns to the empty box with its reply', async () => {
  const answered: ReplyTarget = {
    msg: toMessageItem(serverMessage(800)),
    author: { id: '7', name: 'Ece' },
    ping: false,
  }
  createMessage.mockRejectedValueOnce(slowdown())
  render(<Conversation answered={answered} />)
  await userEvent.type(box(), 'bekle{Enter}')
  await waitFor(() => expect(box().value).toBe('bekle'))
  // The reply was taken away at sending, so it must come back together with the text, and no
  // failed copy may stay in the list.
  expect(sent()).toMatchObject([{ replyTo: answered.msg.id, replyPing: false }])
  expect(screen.getByText('Ece')).toBeTruthy()
  expect(items()).toEqual([])
})

test('a refused text returns without taking the focus from a user who writes elsewhere by then', async () => {
  // The promise stays open until the test refuses it, which leaves time to move the focus. Its
  // executor runs at once, so the function is set before it is used.
  let refuse!: (error: Error) => void
  createMessage.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
  render(<Conversation />)
  // A search field has the role searchbox, so box() still finds a single textbox.
  const other = render(<input type="search" aria-label="note" />).getByLabelText('note')
  await userEvent.type(box(), 'bekle{Enter}')
  await userEvent.type(other, 'süt')
  refuse(slowdown())
  await waitFor(() => expect(box().value).toBe('bekle'))
  expect(document.activeElement).toBe(other)
})

test('a message that a rule has blocked starts no slow mode: others may be sent at once', async () => {
  createMessage.mockRejectedValueOnce(new ApiError(403, 'AUTOMOD_BLOCKED', 'Bu mesaj engellendi.'))
  // With 60 seconds of slow mode, a wait begun by the blocked message would hold back the second
  // one.
  render(<Conversation rateLimitPerUser={60} />)
  await userEvent.type(box(), 'yasak{Enter}')
  await waitFor(() => expect(box().value).toBe('yasak'))
  screen.getByText('Bu mesaj engellendi.')
  await userEvent.clear(box())
  await userEvent.type(box(), 'selam{Enter}')
  expect(sent().map(({ content }) => content)).toEqual(['yasak', 'selam'])
  // Its notice would cover the newer text.
  await waitFor(() => expect(screen.queryByText('Bu mesaj engellendi.')).toBeNull())
})

test('it waits in the list when something new has been typed', async () => {
  let refuse!: (error: Error) => void
  createMessage.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
  render(<Conversation />)
  await userEvent.type(box(), 'bekle{Enter}yeni')
  refuse(slowdown())
  // The box already has 'yeni', so the refused text cannot return there and stays in the list as
  // failed.
  await waitFor(() => expect(items()).toMatchObject([{ content: 'bekle', local: 'failed' }]))
  expect(box().value).toBe('yeni')
})

test('an unknown command stays in the box; one in a conversation without communities too', async () => {
  // The undefined replaces the default community, and the nickname command needs one.
  render(<Conversation communityId={undefined} />)
  await userEvent.type(box(), '/nick Kaptan{Enter}')
  expect(box().value).toBe('/nick Kaptan')
  expect(screen.getByText('Bu komut burada kullanılamıyor.')).toBeTruthy()
  expect(createMessage).not.toHaveBeenCalled()
})

test('a paste that the box cuts off becomes a file with all of it', async () => {
  // Replaces the upload, so that the test can read the file that would have been added.
  const add = vi.spyOn(usePendingUploadStore.getState(), 'add').mockReturnValue([])
  render(<Conversation />)
  await userEvent.type(box(), 'not: ')
  // Without the carriage returns this is 2000 times 5, or 10000 characters. With 'not: ' before it
  // the box would need 10005 and is cut at 8000, but the file must hold all 10000.
  const text = 'uzun\r\n'.repeat(2000)
  const clipboardData = { files: [], getData: () => text }
  fireEvent.paste(box(), { clipboardData })
  // A paste event made by a test does not change the value, so the change follows by hand, in the
  // order of a browser.
  fireEvent.change(box(), { target: { value: `not: ${text.replaceAll('\r', '')}`.slice(0, 8000) } })
  await userEvent.click(await screen.findByRole('button', { name: 'Dosya olarak gönder' }))
  const file = add.mock.calls[0]![1][0]!
  expect(await file.text()).toBe('uzun\n'.repeat(2000))
  expect(box().value).toBe('not: ')
})
