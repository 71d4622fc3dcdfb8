/*
 * Drives the edit box through stubbed chat actions and checks what happens to the typed text when
 * a save is refused, the editor is left or the message changes meanwhile. Promises that are
 * resolved by hand decide when a save is answered. Drafts outlive the component and therefore also
 * a test, so the tests use different messages or end the edit they began. The last cases use the
 * real message store and `useEditing` over a mocked request module.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { CHANNEL, serverMessage, serverMessages } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import * as requests from '../messages/api'
import { useMessageStore } from '../messages/messageStore'
import { type ChatActions, ChatActionsContext } from '../view/chatActions'
import { announceEditor } from './editDrafts'
import { MessageEditBox } from './MessageEditBox'
import { useEditing } from './useEditing'

vi.mock('../messages/api')

test('an edit that is refused after its writer went on to another message is not lost', async () => {
  // The resolver is taken out of the promise so that the test can act between sending and answer.
  // It has a value only after `saveEdit` was called.
  let answer!: (saved: boolean) => void
  const saveEdit = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)))
  const edit = vi.fn()
  // The key gives each message its own instance, so changing the number unmounts one editor and
  // mounts the other.
  const editor = (number: number) => (
    <ChatActionsContext value={{ saveEdit, edit } as unknown as ChatActions}>
      <MessageEditBox key={number} message={toMessageItem(serverMessage(number))} />
    </ChatActionsContext>
  )
  const area = () => screen.getByRole<HTMLTextAreaElement>('textbox')
  const write = (value: string) => fireEvent.change(area(), { target: { value } })

  const view = render(editor(1))
  write('uzun bir düzeltme')
  fireEvent.keyDown(area(), { key: 'Enter' })
  // The first editor is gone while its save is still open; its text now exists only as a draft.
  view.rerender(editor(2))
  write('öteki')
  // A refused save returns before `forgetEdit`, so the draft is still there when the first message
  // is edited again.
  await act(async () => answer(false))
  view.rerender(editor(1))
  expect(area().value).toBe('uzun bir düzeltme')

  fireEvent.keyDown(area(), { key: 'Enter' })
  view.rerender(editor(2))
  // This save succeeds, but its box has left the page and its ref is null. Calling `edit(null)`
  // regardless would close the editor of the second message.
  await act(async () => answer(true))
  expect(edit).not.toHaveBeenCalled()
  expect(area().value).toBe('öteki')
  fireEvent.keyDown(area(), { key: 'Escape' })
  expect(edit).toHaveBeenCalledExactlyOnceWith(null)
})

test('a second Enter while an edit is being sent does not close the editor, so a refused text stays', async () => {
  let answer!: (saved: boolean) => void
  const actions = { saveEdit: () => new Promise((resolve) => (answer = resolve)), edit: vi.fn() }
  const editor = (content: string) => (
    <ChatActionsContext value={actions as unknown as ChatActions}>
      <MessageEditBox message={toMessageItem(serverMessage(4, { content }))} />
    </ChatActionsContext>
  )
  const view = render(editor('eski'))
  const area = screen.getByRole<HTMLTextAreaElement>('textbox')
  fireEvent.change(area, { target: { value: 'yeni' } })
  fireEvent.keyDown(area, { key: 'Enter' })
  // The message takes on the new text before the answer, as it does when an edit is shown at once.
  // The typed text now equals the content, and without the `isBusy` check the next Enter would
  // count as an unchanged edit and close the box.
  view.rerender(editor('yeni'))
  fireEvent.keyDown(area, { key: 'Enter' })
  // The old content returns with the refusal, while the box keeps what was typed.
  view.rerender(editor('eski'))
  await act(async () => answer(false))
  expect(actions.edit).not.toHaveBeenCalled()
  expect(area.value).toBe('yeni')
})

test('an editor that is opened again begins with the present text, also after a change on another device', () => {
  const saveEdit = vi.fn(async () => true)
  const view = render(<p />)
  const open = (content: string) => {
    // The announcement marks the next render as an opening. Without it, `draftOf` would return a
    // stored draft without comparing it to the present content.
    announceEditor(serverMessage(3).id)
    const message = toMessageItem(serverMessage(3, { content }))
    view.rerender(
      <ChatActionsContext value={{ saveEdit, edit: vi.fn() } as unknown as ChatActions}>
        <MessageEditBox message={message} />
      </ChatActionsContext>,
    )
    return screen.getByRole<HTMLTextAreaElement>('textbox')
  }
  const leave = () => view.rerender(<p />)

  expect(open('eski').value).toBe('eski')
  // The box stays mounted here. Nothing was typed, so it follows the new content.
  expect(open('telefondan').value).toBe('telefondan')
  leave()
  fireEvent.change(open('telefondan'), { target: { value: 'yarım' } })
  leave()
  // The draft began from 'telefondan', which is still the content, so it is taken up again.
  expect(open('telefondan').value).toBe('yarım')
  leave()
  // The content now differs from both the draft's starting text and the draft itself, so the draft
  // is dropped.
  const area = open('yine telefondan')
  expect(area.value).toBe('yine telefondan')
  // Enter on an unchanged text closes the editor without sending anything.
  fireEvent.keyDown(area, { key: 'Enter' })
  expect(saveEdit).not.toHaveBeenCalled()
})

/**
 * A minimal conversation: the button starts the edit of message 2, and the box is there only while
 * the store holds the message that `useEditing` names.
 */
function Conversation() {
  const [editingId, edit] = useEditing(CHANNEL)
  const message = useMessageStore((state) => state.channels[CHANNEL]?.items.find(({ id }) => id === editingId))
  return (
    <ChatActionsContext value={{ edit } as unknown as ChatActions}>
      <button type="button" onClick={() => edit(serverMessage(2).id)} />
      {message && <MessageEditBox message={message} />}
    </ChatActionsContext>
  )
}

const { applyUpdate, applyDelete, loadLatest } = useMessageStore.getState()
const { id, channelId } = serverMessage(2)
/**
 * The query returns null when no editor is open, which `getByRole` would report as an error.
 */
const area = () => screen.queryByRole<HTMLTextAreaElement>('textbox')

test.each<[what: string, meanwhile: () => void, text: string | undefined]>([
  ['is open again at the next visit', () => {}, 'yarım'],
  ['gives way to a change from another device', () => applyUpdate({ id, channelId, content: 'telefondan' }), undefined],
  ['ends with its message', () => applyDelete({ id, channelId }, false), undefined],
])('an editor that was left with something in it %s', async (_, meanwhile, text) => {
  // The cases share one store and some of them change it, so each loads its messages first.
  vi.mocked(requests.fetchMessages).mockResolvedValueOnce(serverMessages(1, 3))
  await loadLatest(CHANNEL)
  const first = render(<Conversation />)
  fireEvent.click(screen.getByRole('button', { name: '' }))
  fireEvent.change(area()!, { target: { value: 'yarım' } })
  // Leaving without Escape or a save keeps the draft, unlike `close`, which forgets it.
  first.unmount()
  meanwhile()
  const second = render(<Conversation />)
  expect(area()?.value).toBe(text)
  // Whoever comes back to write something new does so.
  expect(document.activeElement).toBe(document.body)
  // Escape ends the edit for good: the third visit must find no editor, and the next case starts
  // without a draft.
  if (area()) fireEvent.keyDown(area()!, { key: 'Escape' })
  second.unmount()
  render(<Conversation />)
  expect(area()).toBeNull()
})
