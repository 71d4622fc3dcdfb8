/*
 * Tests the floating layers through the components that open them: dialogs, sheets, menus and
 * action sheets. Small components hold the open state where a layer must really close; elsewhere
 * `open` is fixed and a mock records what the layer asks for. The cases follow the focus back to
 * its origin, guard written text against closing, and tell presses, keys and touches apart. The
 * layer module is loaded once before all tests, and they find layers by role and by their Turkish
 * labels.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent, { PointerEventsCheckLevel } from '@testing-library/user-event'
import { useState } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { ActionSheet } from '../components/ActionSheet/ActionSheet'
import { RightClickMenu } from '../components/Menu/ContextMenu'
import { DropdownMenu } from '../components/Menu/DropdownMenu'
import { cleanMenuEntries, type MenuEntry } from '../components/Menu/entries'
import { Modal, type ModalProps } from '../components/Modal/Modal'
import { Sheet } from '../components/Sheet/Sheet'
import { ToastProvider, useToast } from '../components/Toast/ToastProvider'
import { closeFrontLayer } from '../frontLayer'
import { preloadOverlayKit } from '../overlayKit'

// Layers come from a module that is loaded on demand. With it at hand, a menu is there right after
// the press, and tests may look for it without waiting.
beforeAll(() => preloadOverlayKit())

/**
 * Only the pointerdown, without a click: that alone opens a dropdown.
 */
const press = (element: Element) => fireEvent.pointerDown(element, { button: 0, pointerType: 'mouse' })

/**
 * The given props come last and so replace the defaults, as `dismissable: false` does in one test.
 */
function Dialog(props: Partial<ModalProps>) {
  const [open, setOpen] = useState(false)
  const { toast } = useToast()
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        open
      </button>
      <Modal open={open} onOpenChange={setOpen} title="Kanal" {...props}>
        <button type="button" onClick={() => toast({ title: 'note', action: { label: 'undo', onClick() {} } })}>
          notify
        </button>
      </Modal>
    </>
  )
}
const renderDialog = (props?: Partial<ModalProps>) =>
  render(
    <ToastProvider>
      <Dialog {...props} />
    </ToastProvider>,
  )

test('a dialog closes on Escape and gives the focus back', async () => {
  renderDialog()
  const opener = screen.getByText('open')
  await userEvent.click(opener)
  await screen.findByRole('dialog', { name: 'Kanal' })
  // This one only gives up a text composition.
  fireEvent.keyDown(document.activeElement!, { key: 'Escape', isComposing: true })
  // getByRole throws if nothing matches, so the bare call is the check that the dialog is still
  // open.
  screen.getByRole('dialog')
  await userEvent.keyboard('{Escape}')
  expect(screen.queryByRole('dialog')).toBeNull()
  await waitFor(() => expect(document.activeElement).toBe(opener))
})

const QUESTION = { name: /yazdıkların/ }
/**
 * fireEvent returns false when a handler has cancelled the event, so false means that the page was
 * held back.
 */
const leavePage = () => fireEvent(window, new Event('beforeunload', { cancelable: true }))

/** As keyboards put in swiped, suggested and dictated words. */
function enter(field: HTMLElement, value: string) {
  // The beforeinput marks the change as made by the user. The input event alone stands for other
  // software filling in the field, which has its own case below.
  fireEvent(field, new InputEvent('beforeinput', { bubbles: true }))
  fireEvent.input(field, { target: { value } })
}

test('a written text is not lost unasked, however the dialog is closed', async () => {
  // The mock never changes `open`, so the dialog stays whatever is asked, and a call that came too
  // early would show up at the end.
  const onOpenChange = vi.fn()
  render(
    <Modal open title="Kanal" onOpenChange={onOpenChange}>
      <input aria-label="name" />
    </Modal>,
  )
  enter(await screen.findByLabelText('name'), 'Cuma gecesi buluşması')
  // Escape, a press beside the dialog, its close button and closeFrontLayer must all lead to the
  // same question.
  for (const close of [
    () => userEvent.keyboard('{Escape}'),
    () => userEvent.click(document.querySelector('.qv-scrim')!),
    () => userEvent.click(screen.getByRole('button', { name: 'Kapat' })),
    closeFrontLayer,
  ]) {
    await act(async () => void (await close()))
    await screen.findByRole('dialog', QUESTION)
    // The focus is on the button that keeps the dialog, so Enter gives up closing and the next
    // round starts from the same state.
    expect(document.activeElement?.textContent).toBe('Vazgeç')
    await userEvent.keyboard('{Enter}')
  }
  // Browsers ask by themselves if the event is cancelled, and whoever stays has answered.
  expect(leavePage()).toBe(false)
  expect(screen.queryByRole('dialog', QUESTION)).toBeNull()
  // With this attribute the app has to ask by itself: leaving is still held back, but now the
  // question appears.
  document.documentElement.dataset.desktop = 'linux'
  expect(leavePage()).toBe(false)
  // Removed before the next wait, so that a failure there does not leave the attribute to later
  // tests.
  delete document.documentElement.dataset.desktop
  await screen.findByRole('dialog', QUESTION)
  expect(onOpenChange).not.toHaveBeenCalled()
  // By now the question has been put five times without a report. Accepting it reports the
  // closing, once.
  await userEvent.click(screen.getByText('Kapat'))
  expect(onOpenChange).toHaveBeenCalledExactlyOnceWith(false)
})

/**
 * 30 characters, enough to make a dialog ask. A corrected name in the cases below ends as the 10
 * characters of "Deniz Kaya" and only keeps the dialog open.
 */
const TEXT = 'Her cuma akşamı film izliyoruz'

/** A dialog with two steps, whose page may fill in a text itself. */
function Wizard({ onOpenChange }: Pick<ModalProps, 'onOpenChange'>) {
  // The first step holds the `about` field, so "next" removes it from the page, while "answer"
  // changes its value through state, without any input event.
  const [step, setStep] = useState(1)
  const [about, setAbout] = useState('')
  return (
    <Modal open title="Kanal" onOpenChange={onOpenChange}>
      {step === 1 && <input aria-label="about" value={about} onChange={({ target }) => setAbout(target.value)} />}
      <input aria-label="password" type="password" />
      <input aria-label="search" type="search" />
      <input aria-label="link" type="url" />
      <input aria-label="volume" type="range" />
      <form>
        <input aria-label="size" type="range" />
      </form>
      <button type="button" onClick={() => setStep(2)}>
        next
      </button>
      <button type="button" onClick={() => setAbout(TEXT)}>
        answer
      </button>
    </Modal>
  )
}

// Each row has a name, the outcome and the way to write. "asks" means that the question appears,
// "closes" that closing is reported at once, and "stays" that neither happens.
test.each<[string, 'asks' | 'stays' | 'closes', (field: (name: string) => HTMLElement) => unknown]>([
  ['a pasted text', 'asks', (field) => userEvent.click(field('about')).then(() => userEvent.paste(TEXT))],
  [
    'a text filled in by other software',
    'asks',
    (field) => fireEvent.input(field('about'), { target: { value: TEXT } }),
  ],
  [
    'the text of an earlier step',
    'asks',
    (field) => {
      // The field is gone when the press comes, so the dialog must remember what was written in
      // it.
      enter(field('about'), TEXT)
      fireEvent.click(screen.getByText('next'))
    },
  ],
  [
    'a name that was often corrected',
    'stays',
    (field) => userEvent.type(field('about'), 'Denis{Backspace}z K.{Backspace}{Backspace}Kara{Backspace}{Backspace}ya'),
  ],
  [
    'a letter in a text that the page filled in',
    'stays',
    async (field) => {
      // The field ends with 31 characters, but only the "!" was typed. What the page filled in
      // does not count as the user's writing.
      await userEvent.click(field('about'))
      fireEvent.click(screen.getByText('answer'))
      await userEvent.type(field('about'), '!')
    },
  ],
  [
    'a choice that is not sent yet',
    'stays',
    (field) => {
      // Thirty events from one slider are still a single choice, not a long text. Being in a form
      // is what sets it apart from the volume slider, which does not hold the dialog.
      for (let value = 0; value < 30; value++) fireEvent.input(field('size'), { target: { value } })
    },
  ],
  ['a choice without a form', 'closes', (field) => fireEvent.input(field('volume'), { target: { value: 30 } })],
  [
    'a text that was emptied',
    'closes',
    (field) => userEvent.type(field('about'), 'Deniz').then(() => userEvent.clear(field('about'))),
  ],
  ['a password', 'closes', (field) => enter(field('password'), TEXT)],
  ['a link', 'closes', (field) => enter(field('link'), TEXT)],
  ['a search', 'closes', (field) => enter(field('search'), TEXT)],
])('after a press beside it, a dialog with %s %s', async (_, outcome, write) => {
  const onOpenChange = vi.fn()
  render(<Wizard onOpenChange={onOpenChange} />)
  await screen.findByRole('dialog')
  await write((name) => screen.getByLabelText(name))
  await userEvent.click(document.querySelector('.qv-scrim')!)
  const asks = screen.queryByRole('dialog', QUESTION) !== null
  // The question is looked at first, then the report; with neither, the press had no effect.
  expect(asks ? 'asks' : onOpenChange.mock.calls.length > 0 ? 'closes' : 'stays').toBe(outcome)
})

function JoinDialog() {
  const [open, setOpen] = useState(false)
  const [joined, setJoined] = useState(false)
  // Both states change in one go, so the button that opened the dialog is already replaced by the
  // field when the focus is to return.
  const join = () => {
    setJoined(true)
    setOpen(false)
  }
  return (
    <main>
      <div>
        {joined ? (
          <input aria-label="message" />
        ) : (
          <button type="button" onClick={() => setOpen(true)}>
            join
          </button>
        )}
      </div>
      <Modal open={open} onOpenChange={setOpen} title="Kanal">
        <button type="button" onClick={join}>
          yes
        </button>
      </Modal>
    </main>
  )
}

test('a field that replaces what opened a dialog gets the focus after a key press, but a tap opens no keyboard', async () => {
  const { unmount } = render(<JoinDialog />)
  await userEvent.click(screen.getByText('join'))
  await userEvent.click(await screen.findByText('yes'))
  // That no focus comes cannot be waited for, so the test gives a late one 100 ms to show itself.
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)))
  expect(document.activeElement).toBe(document.body)
  // The second part needs a fresh, unjoined dialog, and cleaning up between tests would come too
  // late for it.
  unmount()

  render(<JoinDialog />)
  // Focused directly and not clicked, so that the last thing used is a key.
  screen.getByText('join').focus()
  await userEvent.keyboard('{Enter}')
  ;(await screen.findByText('yes')).focus()
  await userEvent.keyboard('{Enter}')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('message')))
})

/**
 * The dialog stands beside the menu and not in it, so it outlives the menu that closes when its
 * row is chosen.
 */
function DialogFromMenu() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <DropdownMenu items={[{ label: 'edit', onSelect: () => setOpen(true) }]}>
        <button type="button">menu</button>
      </DropdownMenu>
      <Modal open={open} onOpenChange={setOpen} title="Kanal" />
    </>
  )
}

test('a dialog opened from a menu gives the focus back to what opened the menu', async () => {
  render(<DialogFromMenu />)
  screen.getByText('menu').focus()
  await userEvent.keyboard('{ArrowDown}')
  // The row must have the focus before Enter. It is gone when the dialog closes, so the focus has
  // to go one step further back, to the button.
  await waitFor(() => expect(document.activeElement?.textContent).toBe('edit'))
  await userEvent.keyboard('{Enter}')
  await screen.findByRole('dialog')
  await userEvent.keyboard('{Escape}')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByText('menu')))
})

test('a dialog that cannot be dismissed has no close button and ignores Escape', async () => {
  renderDialog({ dismissable: false })
  await userEvent.click(screen.getByText('open'))
  await userEvent.keyboard('{Escape}')
  screen.getByRole('dialog')
  expect(screen.queryByRole('button', { name: 'Kapat' })).toBeNull()
})

test('pressing a toast does not close the dialog below it, even when the press removes the toast', async () => {
  // The style sheet, which lets toasts be pressed while the rest of the page cannot, is not there in these tests.
  const user = userEvent.setup({ pointerEventsCheck: PointerEventsCheckLevel.Never })
  renderDialog()
  await user.click(screen.getByText('open'))
  await user.click(screen.getByText('notify'))
  await user.click(screen.getByText('undo'))
  // Makes sure that the press did remove the toast; otherwise the next line would not test the
  // harder case.
  expect(screen.queryByText('note')).toBeNull()
  screen.getByRole('dialog')
})

test('a side sheet follows a finger, but not one on a slider or in a dialog opened from within', () => {
  const onOpenChange = vi.fn()
  render(
    <Sheet open side="right" title="Üyeler" onOpenChange={onOpenChange}>
      <p>text</p>
      <input type="range" aria-label="volume" />
      <Modal open title="inner">
        inside
      </Modal>
    </Sheet>,
  )
  // Moves 90 px to the right, the way in which a sheet on the right side leaves.
  const swipe = (element: Element, pointerType = 'touch') => {
    const pointer = { pointerId: 1, pointerType, clientY: 0 }
    fireEvent.pointerDown(element, { ...pointer, clientX: 0 })
    fireEvent.pointerMove(element, { ...pointer, clientX: 90 })
    fireEvent.pointerUp(element, { ...pointer, clientX: 90 })
  }
  // React passes events of the inner dialog up to the sheet, although the dialog is elsewhere in
  // the page. The three swipes that must not count come first, so the single call at the end
  // belongs to the last one.
  swipe(screen.getByText('inside'))
  swipe(screen.getByLabelText('volume'))
  swipe(screen.getByText('text'), 'mouse')
  expect(onOpenChange).not.toHaveBeenCalled()
  swipe(screen.getByText('text'))
  expect(onOpenChange).toHaveBeenCalledExactlyOnceWith(false)
})

test('there are separators only between entries', () => {
  const item = { label: 'a' }
  // The separators at both ends go, and the two around `false` become one once it is dropped. A
  // heading gets no separator of its own.
  expect(cleanMenuEntries(['-', null, item, '-', false, '-', { head: 'h' }, item, undefined, '-'])).toEqual([
    item,
    '-',
    { head: 'h' },
    item,
  ])
})

test('a dropdown opens by press or key, not with Ctrl, and returns the focus', async () => {
  const select = vi.fn()
  const items: MenuEntry[] = [
    { label: 'off', disabled: true, hint: 'why', onSelect: select },
    { label: 'on', onSelect: select },
  ]
  render(
    <DropdownMenu items={items}>
      <button type="button">menu</button>
    </DropdownMenu>,
  )
  const trigger = screen.getByText('menu')
  fireEvent.pointerDown(trigger, { button: 0, ctrlKey: true, pointerType: 'mouse' })
  expect(screen.queryByRole('menu')).toBeNull()
  press(trigger)
  // The disabled row shows its hint as the title, to say why it cannot be chosen.
  expect(screen.getByRole('menuitem', { name: /off/ }).title).toBe('why')
  press(trigger)
  expect(screen.queryByRole('menu')).toBeNull()

  trigger.focus()
  await userEvent.keyboard('{ArrowDown}')
  // "off" comes first but is disabled, so opening by key goes on to "on".
  const first = screen.getByRole('menuitem', { name: 'on' })
  await waitFor(() => expect(document.activeElement).toBe(first))
  await userEvent.keyboard('{Enter}')
  expect(select).toHaveBeenCalledOnce()
  await waitFor(() => expect(document.activeElement).toBe(trigger))
})

test('a context menu builds its entries when it opens, and not for layers opened from within its element', async () => {
  const items = vi.fn((): MenuEntry[] => [{ label: 'kick' }])
  render(
    <RightClickMenu items={items}>
      <div>
        row
        <Modal open title="inner">
          inside
        </Modal>
      </div>
    </RightClickMenu>,
  )
  // The inner dialog's event also reaches the menu through the React tree, so it has to be told
  // from one on the row itself.
  fireEvent.contextMenu(screen.getByText('inside'))
  expect(items).not.toHaveBeenCalled()
  // False means that the default was prevented, so the browser's own menu stays away.
  expect(fireEvent.contextMenu(screen.getByText('row'))).toBe(false)
  expect(items).toHaveBeenCalled()
  expect(document.querySelector('[role="menu"]')?.textContent).toBe('kick')
})

test('an action sheet ignores the release that opened it, opens sub pages, and closes before it acts', async () => {
  const log: string[] = []
  const items: MenuEntry[] = [
    { label: 'copy', onSelect: () => log.push('copied') },
    { label: 'mute', items: [{ label: 'an hour', onSelect: () => log.push('muted') }] },
  ]
  const sheet = (open: boolean) => (
    <ActionSheet open={open} onOpenChange={(next) => log.push(`open ${next}`)} items={items} label="Mesaj" />
  )
  const { rerender } = render(sheet(true))
  // Sets the clock 5 seconds ahead: a click without a press on the sheet is ignored however long
  // the finger was held.
  const now = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 5000)
  fireEvent.click(screen.getByText('copy'), { detail: 1 })
  expect(log).toEqual([])
  now.mockRestore()

  const body = document.querySelector('.qv-sheet-body')!
  body.scrollTop = 80
  // With a press before it, the same kind of click counts.
  press(screen.getByText('mute'))
  fireEvent.click(screen.getByText('mute'), { detail: 1 })
  screen.getByRole('button', { name: 'Geri' })
  // The sub page begins at its top and does not take over the 80 px of the page before.
  expect(body.scrollTop).toBe(0)
  // A click with detail 0 comes from a key or from software and needs no press. The second click,
  // with detail 2, must not choose again.
  fireEvent.click(screen.getByText('an hour'), { detail: 0 })
  fireEvent.click(screen.getByText('an hour'), { detail: 2 })
  expect(log).toEqual(['open false'])
  // The action waits for a timer, so closing is reported before it runs.
  await act(() => new Promise((done) => setTimeout(done)))
  expect(log).toEqual(['open false', 'muted'])

  rerender(sheet(false))
  rerender(sheet(true))
  // Opened again, the sheet is back on its first page and not on the sub page where it was left.
  screen.getByText('copy')
})
