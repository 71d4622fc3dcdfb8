import { act, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { lazyComponent, sharedModule } from './lazyCode'

test('a dialog shows once its code is there; one that cannot load closes and is tried again', async () => {
  const load = vi.fn(async () => ({ name }: { name: string; onClose: () => void }) => <p>Hello {name}</p>)
  load.mockRejectedValueOnce(new Error('offline'))
  const Dialog = lazyComponent(load)
  const onClose = vi.fn()
  const { unmount } = render(<Dialog name="Ada" onClose={onClose} placeholder="Loading" />)
  expect(screen.getByText('Loading')).toBeTruthy()
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  unmount()
  render(<Dialog name="Ada" onClose={onClose} />)
  expect(await screen.findByText('Hello Ada')).toBeTruthy()
  expect(onClose).toHaveBeenCalledOnce()
})

test('anything but a dialog is loaded again until it comes', async () => {
  vi.useFakeTimers()
  const load = vi.fn(async () => () => <p>Üyeler</p>)
  load.mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('offline'))
  const Panel = lazyComponent(load)
  render(<Panel placeholder="Loading" />)
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  vi.useRealTimers()
  expect(screen.getByText('Üyeler')).toBeTruthy()
})

const Search = (_: { onClose: () => void }) => <input autoFocus aria-label="search" />

test('what is typed while a dialog loads goes into its field and never into the page', async () => {
  const onPageKey = vi.fn()
  const onClose = vi.fn()
  let arrive = (_: typeof Search) => {}
  const Dialog = lazyComponent(() => new Promise<typeof Search>((resolve) => (arrive = resolve)))
  render(<textarea autoFocus onKeyDown={onPageKey} />)
  const { rerender } = render(<Dialog key="first" onClose={onClose} />)
  await userEvent.keyboard('gizli{Escape}')
  expect(onClose).toHaveBeenCalledOnce()
  rerender(<Dialog key="second" onClose={onClose} />)
  await userEvent.keyboard('haritaa{Backspace}{Enter}')
  await act(async () => arrive(Search))
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('search').value).toBe('harita'))
  expect(onPageKey).not.toHaveBeenCalled()

  const page = screen.getAllByRole<HTMLTextAreaElement>('textbox')[0]!
  await userEvent.type(page, 'merhaba')
  expect(page.value).toBe('merhaba')
})

test('a shared module is fetched once and tried again after a failure', async () => {
  const module = { greet: vi.fn() }
  const load = vi.fn(async () => module)
  load.mockRejectedValueOnce(new Error('offline'))
  const tools = sharedModule(load)
  const { result } = renderHook(() => tools.useModule())
  await expect(tools.load()).rejects.toThrow('offline')
  expect(result.current).toBeNull()
  tools.run(({ greet }) => greet('Ada'))()
  await tools.load()
  await waitFor(() => expect(result.current).toBe(module))
  expect([load.mock.calls.length, module.greet.mock.calls]).toEqual([2, [['Ada']]])
})
