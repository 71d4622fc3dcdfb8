import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test } from 'vitest'

afterEach(() => history.replaceState(null, '', '/'))

const pageOf = (content: React.ReactNode, name = 'Kanal') => <main aria-label={name}>{content}</main>
const ROW = { tabIndex: 0, 'aria-label': 'Mesaj' }
const rows = (...names: string[]) => (
  <ul>
    {names.map((name) => (
      <li key={name}>
        <button type="button">{name}</button>
      </li>
    ))}
  </ul>
)

test.each([
  ['the next row', rows('Ada', 'Can', 'Ece'), 'Can', rows('Ada', 'Ece'), 'Ece'],
  ['the last row after the last', rows('Ada', 'Can'), 'Can', rows('Ada'), 'Ada'],
  ['the next that stayed when several went', rows('Ada', 'Can', 'Ece', 'Naz'), 'Can', rows('Ada', 'Naz'), 'Naz'],
  [
    'a button in the place of another',
    <button key="1" type="button">
      Başla
    </button>,
    'Başla',
    <button key="2" type="button">
      Bitir
    </button>,
    'Bitir',
  ],
  [
    'the message around a reaction',
    <article key="1" {...ROW}>
      <a href="/x">Bağlantı</a>
      <div>
        <button type="button">Tepki</button>
      </div>
    </article>,
    'Tepki',
    <article key="1" {...ROW}>
      <a href="/x">Bağlantı</a>
    </article>,
    'Mesaj',
  ],
  [
    'the box in which one writes',
    <div key="1">
      <div>
        <button type="button">Yanıtı iptal et</button>
      </div>
      <button type="button">Ekle</button>
      <input aria-label="Mesaj" data-focus-home />
    </div>,
    'Yanıtı iptal et',
    <div key="1">
      {null}
      <button type="button">Ekle</button>
      <input aria-label="Mesaj" data-focus-home />
    </div>,
    'Mesaj',
  ],
  [
    'the box that comes with other things in the place of a button',
    <div key="1">
      <button key="1" type="button">
        Gönder
      </button>
    </div>,
    'Gönder',
    <div key="1">
      <button key="2" type="button">
        Ekle
      </button>
      <input key="3" aria-label="Mesaj" data-focus-home />
    </div>,
    'Mesaj',
  ],
])('when the focused element disappears, the focus goes to %s', async (_, before, pressed, after, heir) => {
  const { rerender } = render(pageOf(before))
  screen.getByText(pressed).focus()
  await userEvent.keyboard('{Shift}')
  rerender(pageOf(after))
  await waitFor(() => expect(document.activeElement).not.toBe(document.body))
  expect(document.activeElement!.getAttribute('aria-label') ?? document.activeElement!.textContent).toBe(heir)
})

test('a row that leaves a dialog hands the focus on within it, although the dialog takes it first', async () => {
  const dialog = (...names: string[]) => (
    <div role="dialog" tabIndex={-1}>
      {rows(...names)}
    </div>
  )
  const { rerender } = render(dialog('Ada', 'Can'))
  screen.getByText('Ada').focus()
  await userEvent.keyboard('{Shift}')
  rerender(dialog('Can'))
  screen.getByRole('dialog').focus()
  await waitFor(() => expect(document.activeElement).toBe(screen.getByText('Can')))
})

test('after a mouse click has removed its own row, no key that follows brings the focus there', async () => {
  const { rerender } = render(pageOf(rows('Ada', 'Can')))
  const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 80)))
  await userEvent.click(screen.getByText('Ada'))
  rerender(pageOf(rows('Can')))
  await settle()
  await userEvent.keyboard(' ')
  rerender(pageOf(rows('Can', 'Ece')))
  await settle()
  expect(document.activeElement).toBe(document.body)
})

test('once a new page has loaded, it takes the focus if that was lost with the old page, and only then', async () => {
  const { rerender } = render(<main key="1">{rows('Ada')}</main>)
  const go = (page: React.ReactElement) => {
    history.pushState(null, '', `${location.pathname}x`)
    rerender(page)
  }
  // After a mouse click no list item needs the focus, but a new page still has to be announced.
  await userEvent.click(screen.getByText('Ada'))
  go(<main key="2" aria-busy="true" aria-label="Yükleniyor" />)
  await act(() => new Promise((resolve) => setTimeout(resolve, 80)))
  expect(document.activeElement).toBe(document.body)
  rerender(<main key="3" aria-label="Arkadaşlar" />)
  const main = screen.getByRole('main')
  await waitFor(() => expect(document.activeElement).toBe(main))
  act(() => main.blur())
  expect(main.hasAttribute('tabindex')).toBe(false)

  go(
    <main key="4">
      <input />
    </main>,
  )
  const field = screen.getByRole('textbox')
  field.focus()
  await act(() => new Promise((resolve) => setTimeout(resolve, 80)))
  expect(document.activeElement).toBe(field)
})

test('a message box that takes the focus as its opener disappears takes it again from the page, unless somebody writes', async () => {
  const open = (name: string, isBox = true) => {
    const opener = screen.getByRole('button')
    opener.focus()
    rerender(pageOf(<input key={name} aria-label={name} data-focus-home={isBox || undefined} />))
    screen.getByRole('textbox').focus()
    return screen.getByRole<HTMLInputElement>('textbox')
  }
  const opener = <button type="button">Mesaj gönder</button>
  const { rerender } = render(pageOf(opener))
  await userEvent.keyboard('{Shift}')
  const main = screen.getByRole('main')
  const visits: string[] = []
  main.addEventListener('focus', () => visits.push(screen.getByRole('textbox').getAttribute('aria-label')!))

  const field = open('Ece')
  await waitFor(() => expect(document.activeElement).toBe(main), { interval: 5 })
  await userEvent.keyboard('S')
  expect([document.activeElement, field.value]).toEqual([field, 'S'])

  rerender(pageOf(opener))
  const next = open('Can')
  await userEvent.type(next, 'Selam')
  const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 250)))
  await settle()
  expect([next.value, document.activeElement, visits]).toEqual(['Selam', next, ['Ece']])

  // Otherwise a name that is to be changed in its place would count as done.
  rerender(pageOf(opener))
  open('name', false)
  await settle()
  expect(visits).toEqual(['Ece'])
})

test('a button that waits for its answer gets the focus back, and a finished one passes it on', async () => {
  const buttons = (state: { disabled?: boolean; 'aria-busy'?: boolean }) => (
    <main>
      <button type="button" {...state}>
        Davet et
      </button>
      <button type="button">Vazgeç</button>
    </main>
  )
  const { rerender } = render(buttons({}))
  const [invite, cancel] = screen.getAllByRole('button')
  invite!.focus()
  await userEvent.keyboard('{Shift}')
  /** Browsers take the focus from a disabled button; here the test does it. */
  const disable = (state: { 'aria-busy'?: boolean }) => {
    invite!.blur()
    rerender(buttons({ disabled: true, ...state }))
    expect(document.activeElement).toBe(document.body)
  }
  disable({ 'aria-busy': true })
  await act(() => new Promise((resolve) => setTimeout(resolve, 1100)))
  expect(document.activeElement).toBe(document.body)
  rerender(buttons({}))
  await waitFor(() => expect(document.activeElement).toBe(invite))
  disable({})
  await waitFor(() => expect(document.activeElement).toBe(cancel))

  // Whoever presses elsewhere meanwhile has moved on.
  rerender(buttons({}))
  invite!.focus()
  disable({ 'aria-busy': true })
  await userEvent.click(document.body)
  rerender(buttons({}))
  await act(() => new Promise((resolve) => setTimeout(resolve, 80)))
  expect(document.activeElement).toBe(document.body)
})

test('a removed row that something still refers to does not keep the rows that leave after it', async () => {
  setFlagsFromString('--expose-gc')
  const collectGarbage = runInNewContext('gc') as () => void
  render(pageOf(<input />))
  screen.getByRole('textbox').focus()
  const list = document.body.appendChild(document.createElement('ul'))
  list.innerHTML = '<li></li><li></li><li></li>'
  const first = list.firstElementChild!
  const second = new WeakRef(first.nextElementSibling!)
  while (list.firstElementChild) {
    list.firstElementChild.remove()
    await new Promise((resolve) => setTimeout(resolve))
  }
  await new Promise((resolve) => setTimeout(resolve))
  collectGarbage()
  expect(first.isConnected).toBe(false)
  expect(second.deref()).toBeUndefined()
})
