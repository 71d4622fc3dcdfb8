import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import { type ChatActions, ChatActionsContext } from '../view/chatActions'
import { MessageEditBox } from './MessageEditBox'

test('an edit that is refused after its writer went on to another message is not lost', async () => {
  let answer!: (saved: boolean) => void
  const saveEdit = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)))
  const edit = vi.fn()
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
  view.rerender(editor(2))
  write('öteki')
  await act(async () => answer(false))
  view.rerender(editor(1))
  expect(area().value).toBe('uzun bir düzeltme')

  fireEvent.keyDown(area(), { key: 'Enter' })
  view.rerender(editor(2))
  await act(async () => answer(true))
  expect(edit).not.toHaveBeenCalled()
  expect(area().value).toBe('öteki')
  fireEvent.keyDown(area(), { key: 'Escape' })
  expect(edit).toHaveBeenCalledExactlyOnceWith(null)
})
