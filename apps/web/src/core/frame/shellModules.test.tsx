/*
 * Tests that components and modules fetched on demand survive a failed fetch. Each loader is a
 * mock whose first call rejects and whose later calls deliver, so one test walks through failure,
 * recovery and the number of fetches.
 */
import { render, renderHook, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { lazyComponent, sharedModule } from './shellModules'

test('a dialog shows once its code is there; one that cannot load closes and is tried again', async () => {
  const load = vi.fn(async () => ({ name }: { name: string; onClose: () => void }) => <p>Hello {name}</p>)
  // Applies to the first call only; the second call falls back to the implementation above.
  load.mockRejectedValueOnce(new Error('offline'))
  const Dialog = lazyComponent(load)
  const onClose = vi.fn()
  const { unmount } = render(<Dialog name="Ada" onClose={onClose} placeholder="Loading" />)
  expect(screen.getByText('Loading')).toBeTruthy()
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  unmount()
  // The new mount asks the loader again, so the failure was not kept.
  render(<Dialog name="Ada" onClose={onClose} />)
  expect(await screen.findByText('Hello Ada')).toBeTruthy()
  expect(onClose).toHaveBeenCalledOnce()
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
  // Two fetches in all: the hook and the first `load()` share the failed one, `run` and the second
  // `load()` share the good one.
  expect([load.mock.calls.length, module.greet.mock.calls]).toEqual([2, [['Ada']]])
})
