/*
 * Renders the bar and checks it by roles and labels: which actions stand in it, when they fold
 * into the sheet behind the more button, how a sheet entry reaches its hidden control, and who
 * holds the search text. The compact layout is reached both through the provider's `compact` and
 * through a measured width. The expected labels are Turkish, so they hold for that locale alone.
 */
import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { preloadOverlayKit } from '../../overlayKit'
import { Menu } from '../Menu/Menu'
import { Topbar, type TopbarProps, TopbarProvider } from './Topbar'

// The empty `then` makes the promise resolve to undefined, because Vitest treats a function that
// `beforeAll` yields as a teardown to call later.
beforeAll(() => preloadOverlayKit().then(() => {}))

const dropTwo: TopbarProps['wrapAction'] = (id, control) => (id === 'threads' || id === 'pinned' ? null : control)
const buttons = () => screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))

test('dropped actions leave the bar, and in the compact layout the sheet', async () => {
  const { unmount } = render(<Topbar title="genel" wrapAction={dropTwo} />)
  // The search is a `searchbox`, so of the five controls left only four are counted here, in the
  // order of the full layout.
  expect(buttons()).toEqual(['Bildirim ayarları', 'Üye listesi', 'Gelen kutusu', 'Yardım'])
  unmount()

  const compact = (wrapAction: TopbarProps['wrapAction']) => (
    <TopbarProvider value={{ compact: true }}>
      <Topbar title="genel" wrapAction={wrapAction} />
    </TopbarProvider>
  )
  const { rerender } = render(compact(dropTwo))
  await userEvent.click(screen.getByRole('button', { name: 'Daha fazla' }))
  const sheet = await screen.findByRole('dialog')
  // Members stays in the bar and help is not among the folded actions, so only two rows remain.
  expect(
    within(sheet)
      .getAllByRole('button')
      .map((row) => row.textContent),
  ).toEqual(['Bildirim ayarları', 'Gelen kutusu'])
  // False drops a control just as null does. With nothing left to fold, the more button itself
  // goes.
  rerender(compact((id, control) => id === 'members' && control))
  // An open dialog may hide the rest of the page from the accessibility tree; `hidden: true` keeps
  // that from passing as absence.
  expect(screen.queryByRole('button', { name: 'Daha fazla', hidden: true })).toBeNull()
})

test('a bar that panels or zoom make narrow folds its actions too, even in the widest window', () => {
  // A DOM without layout reports a width of 0, which the bar ignores; 420 is below its limit of
  // 600.
  const width = vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(420)
  render(<Topbar title="genel" />)
  expect(buttons()).toContain('Daha fazla')
  width.mockRestore()
})

test('an entry of the sheet opens the control that a feature put in its place, also one that opens on the press', async () => {
  render(
    <TopbarProvider value={{ compact: true }}>
      <Topbar
        title="genel"
        wrapAction={(id, control) =>
          id === 'notifications' ? (
            <Menu items={[{ label: 'Yalnız bahsetmeler' }]} label="Bildirimler">
              {control}
            </Menu>
          ) : null
        }
      />
    </TopbarProvider>,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Daha fazla' }))
  const sheet = await screen.findByRole('dialog')
  within(sheet).getByRole('button', { name: 'Bildirim ayarları' }).focus()
  await userEvent.keyboard('{Enter}')
  // The menu opens on `pointerdown`, so this passes only if the sheet sends the whole press and
  // not a bare click.
  await waitFor(() => expect(screen.queryByText('Yalnız bahsetmeler')).not.toBeNull())
})

test('Escape empties the search; a caller who holds the text decides what is shown', async () => {
  const onSearchChange = vi.fn()
  const onSearchSubmit = vi.fn()
  const { rerender } = render(<Topbar title="genel" onSearchSubmit={onSearchSubmit} />)
  const field = screen.getByRole<HTMLInputElement>('searchbox')
  await userEvent.type(field, 'ada{Enter}')
  expect(onSearchSubmit).toHaveBeenCalledExactlyOnceWith('ada')
  await userEvent.keyboard('{Escape}')
  expect([field.value, document.activeElement === field]).toEqual(['', false])
  rerender(<Topbar title="genel" search="bora" onSearchChange={onSearchChange} />)
  await userEvent.type(field, '{Escape}')
  expect(onSearchChange).toHaveBeenCalledExactlyOnceWith('')
  // The caller was told of the empty text but still passes "bora", so the field keeps it.
  expect(field.value).toBe('bora')
})
