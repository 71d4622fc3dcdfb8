/*
 * Tests a confirm dialog with actions that return a promise, which each test settles by hand. That
 * leaves time to look at the dialog while the action is pending and again after it has ended. A
 * small wrapper holds the open state, so that closing has a visible effect.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { preloadOverlayKit } from '../../overlayKit'
import { ConfirmDialog, type ConfirmDialogProps } from './ConfirmDialog'

// Vitest treats a function returned by this hook as its cleanup, so the result of the preload is
// dropped.
beforeAll(() => preloadOverlayKit().then(() => {}))

function Dialog(props: Pick<ConfirmDialogProps, 'onConfirm' | 'canConfirm'>) {
  const [open, setOpen] = useState(true)
  return <ConfirmDialog open={open} onOpenChange={setOpen} title="Silinsin mi?" confirmLabel="Sil" {...props} />
}

test('one action runs at a time, and the dialog can only be left once it has succeeded', async () => {
  // Replaced by the promise's resolve function once the action runs; calling it earlier would do
  // nothing.
  let finish = () => {}
  const onConfirm = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  render(<Dialog onConfirm={onConfirm} />)
  const confirm = await screen.findByRole('button', { name: 'Sil' })
  // Both clicks arrive before the next render.
  const { click } = confirm
  // Called directly rather than through fireEvent, which would let React render after the first
  // click.
  click.call(confirm)
  click.call(confirm)
  await waitFor(() => expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Vazgeç' }).disabled).toBe(true))
  fireEvent.keyDown(confirm, { key: 'Escape' })
  expect(screen.queryByRole('dialog')).not.toBeNull()
  expect(onConfirm).toHaveBeenCalledTimes(1)
  finish()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

test('a failed action leaves the dialog open and usable, with the focus where it was', async () => {
  const failures: unknown[] = []
  const collect = (reason: unknown) => failures.push(reason)
  // Has to listen before the action fails. It is taken off again below, as the process outlives
  // this test.
  process.on('unhandledRejection', collect)
  let fail = (_: Error) => {}
  render(<Dialog onConfirm={() => new Promise((_, reject) => (fail = reject))} />)
  const confirm = await screen.findByRole<HTMLButtonElement>('button', { name: 'Sil' })
  await userEvent.click(confirm)
  await waitFor(() => expect(confirm.disabled).toBe(true))
  // As browsers do with a button that is disabled.
  confirm.blur()
  fail(new Error('olmadı'))
  await waitFor(() => expect(failures).toHaveLength(1))
  // The button was blurred before the failure, so this can't pass merely because the focus never
  // moved.
  await waitFor(() => expect(document.activeElement).toBe(confirm))
  process.off('unhandledRejection', collect)
  expect(confirm.disabled).toBe(false)
  expect(screen.queryByRole('dialog')).not.toBeNull()
})
