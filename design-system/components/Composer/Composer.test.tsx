/*
 * Exercises the message box from outside, through its roles, labels and keys: when a message may
 * go, how pasting and shortcuts behave, and what a lock hides. Most tests start from one helper
 * that supplies the submit mock and can swap the props later. Key events are sent raw where
 * composition flags or faked time matter, and typed by a simulated user elsewhere.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { Composer, type ComposerProps } from './Composer'

const box = () => screen.getByRole<HTMLTextAreaElement>('textbox')
/**
 * Queried without throwing, because the button is absent while there is nothing to send.
 */
const sendButton = () => screen.queryByRole<HTMLButtonElement>('button', { name: 'Gönder' })

/**
 * The change function replaces all props except the submit mock, and does not merge them with the
 * earlier ones. The component stays mounted, so typed text survives.
 */
function write(props: ComposerProps) {
  const onSubmit = vi.fn()
  const view = render(<Composer onSubmit={onSubmit} {...props} />)
  return { onSubmit, change: (next: ComposerProps) => view.rerender(<Composer onSubmit={onSubmit} {...next} />) }
}

test('Enter sends, Shift and Enter break the line, and blank text is not sent', async () => {
  const user = userEvent.setup()
  const { onSubmit } = write({})
  // The refused spaces stay in the box, which is why the message sent further down begins with two
  // of them: it is not trimmed.
  await user.type(box(), '  {Enter}')
  expect(onSubmit).not.toHaveBeenCalled()
  expect(sendButton()).toBeNull()
  await user.type(box(), 'a{Shift>}{Enter}{/Shift}b{Enter}')
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith('  a\nb')
  expect(box().value).toBe('')
})

test('a word that is still being composed is not sent', () => {
  const { onSubmit } = write({ defaultValue: 'か' })
  // This Enter confirms the composed word and must not send it as well.
  fireEvent.keyDown(box(), { key: 'Enter', isComposing: true })
  fireEvent.keyDown(box(), { key: 'Enter', keyCode: 229 }) // as Safari reports it
  expect(onSubmit).not.toHaveBeenCalled()
})

test('nothing is sent while a file is uploaded; a failed upload does not prevent sending', async () => {
  const user = userEvent.setup()
  const file = { id: '1', name: 'a.png', progress: 40 }
  const { onSubmit, change } = write({ attachments: [file] })
  // The attachment alone brings up the button without any text, but an unfinished upload disables
  // it.
  expect(sendButton()!.disabled).toBe(true)
  await user.type(box(), '{Enter}')
  expect(onSubmit).not.toHaveBeenCalled()
  // The refused Enter must not leave a line break behind either.
  expect(box().value).toBe('')
  // The progress still says 40; the error alone ends the waiting.
  change({ attachments: [{ ...file, error: true }] })
  await user.click(sendButton()!)
  expect(onSubmit).toHaveBeenCalledOnce()
})

test('slow mode counts down and then lets the message go', () => {
  vi.useFakeTimers()
  // The end lies 75 seconds ahead, shown as 1:15. After 16 seconds 59 remain, which switches to
  // the form with seconds only. After another 59 the wait is over and the general interval is
  // shown again.
  const { onSubmit } = write({ defaultValue: 'x', slowmode: '30 sn', slowmodeEndsAt: Date.now() + 75_000 })
  const timer = () => screen.getByRole('timer').textContent
  expect(timer()).toBe('1:15')
  act(() => vi.advanceTimersByTime(16_000))
  expect(timer()).toBe('59 sn')
  fireEvent.keyDown(box(), { key: 'Enter' })
  expect(onSubmit).not.toHaveBeenCalled()
  act(() => vi.advanceTimersByTime(59_000))
  expect(timer()).toBe('30 sn')
  fireEvent.keyDown(box(), { key: 'Enter' })
  expect(onSubmit).toHaveBeenCalledOnce()
  // Later tests simulate a user with real delays, which would hang on faked timers.
  vi.useRealTimers()
})

test('whoever presses a button of the reply or of a file by mouse writes on in the text', async () => {
  const reply = { author: { name: 'Ada' }, ping: true, onCancel: vi.fn() }
  write({ reply, attachments: [{ id: '1', name: 'a.png' }], onToggleSpoiler: vi.fn() })
  for (const name of ['Yanıtı iptal et', 'Kaldır: a.png', 'a.png: spoiler olarak işaretle']) {
    // Focus is taken away first, so finding it in the box afterwards proves that the button put it
    // there.
    box().blur()
    await userEvent.click(screen.getByRole('button', { name }))
    expect(document.activeElement).toBe(box())
  }
})

test('keys of the box: last message, cancel, formats, and the caller gets each key first', async () => {
  const user = userEvent.setup()
  const onEditLast = vi.fn()
  const onCancel = vi.fn()
  const { onSubmit } = write({
    onEditLast,
    onCancel,
    onKeyDown: (event) => event.key === 'Tab' && event.preventDefault(),
  })
  // The first ArrowUp meets an empty box and edits the last message. The second comes after a
  // space has been typed and does nothing of the kind, hence a single call.
  await user.type(box(), '{ArrowUp}{Escape} {ArrowUp}')
  expect(onEditLast).toHaveBeenCalledOnce()
  expect(onCancel).toHaveBeenCalledOnce()
  await user.type(box(), 'hi')
  // Selects "hi" in " hi". Bold puts two characters in front, so the same word is then selected
  // from 3 to 5, ready for another format.
  box().setSelectionRange(1, 3)
  await user.keyboard('{Control>}b{/Control}')
  expect(box().value).toBe(' **hi**')
  expect([box().selectionStart, box().selectionEnd]).toEqual([3, 5])
  // With Shift held the combination is no format, so the text stays as it was.
  await user.keyboard('{Control>}{Shift>}b{/Shift}{/Control}')
  expect(box().value).toBe(' **hi**')
  // The dotted capital İ of a Turkish keyboard has to count as the letter i. Italics add one more
  // asterisk on each side of the word still selected.
  await user.keyboard('{Control>}İ{/Control}')
  expect(box().value).toBe(' ***hi***')
  // Left to the page, which opens the inbox.
  await user.clear(box())
  // fireEvent returns true when nobody prevented the event, so the empty box leaves this shortcut
  // alone.
  expect(fireEvent.keyDown(box(), { key: 'i', ctrlKey: true })).toBe(true)
  expect(onSubmit).not.toHaveBeenCalled()
})

// The last column says whether the text wins over the files. A text that merely names the file or
// gives an address loses to it, real cell contents beat the picture of themselves, and with two
// pictures the files win.
test.each([
  ['text', [], 'a', true],
  ['a file with its name', ['x.png'], 'x.png', false],
  ['a picture with its address', ['image.png'], 'https://a.test/b.jpg', false],
  ['cells of a spreadsheet with their picture', ['image.png'], 'Ad\tYaş\nEce\t31', true],
  ['two pictures', ['a.png', 'b.png'], 'a b', false],
])('pasting %s', (_, names, text, isText) => {
  const onFiles = vi.fn()
  write({ onFiles })
  const files = names.map((name) => new File(['x'], name, { type: 'image/png' }))
  // The browser inserts the text if nobody prevents it.
  expect(fireEvent.paste(box(), { clipboardData: { files, getData: () => text } })).toBe(isText)
  // When files win they arrive in one call, as a complete list; when the text wins the handler is
  // not called at all.
  expect(onFiles.mock.calls).toEqual(isText ? [] : [[files]])
})

test('a locked box says why and shows nothing of the message, but still who is typing', () => {
  write({
    lock: { kind: 'timeout', left: '5 dk' },
    reply: { author: { name: 'Ayşe' }, ping: true },
    attachments: [{ id: '1', name: 'a.png' }],
    above: 'öneriler',
    typing: ['Can'],
  })
  // The remaining time is handed over as finished text and placed into the sentence unchanged.
  expect(screen.getByRole('status').textContent).toBe('Zaman aşımındasın — 5 dk kaldı.')
  expect(document.body.textContent).not.toMatch(/Ayşe|öneriler|a\.png/)
  expect(document.body.textContent).toContain('Can yazıyor…')
  expect(screen.queryByRole('textbox')).toBeNull()
})
