/*
 * Checks how the confirmation dialog behaves while its action is pending, after it has failed and
 * after it has succeeded. A small page keeps the dialog mounted until it asks to be closed, and
 * each test supplies the action, often as a promise that it settles by hand. The surrounding toast
 * provider outlives the page, which the last case depends on.
 */
import { ToastProvider } from '@kelva/ui'
import { preloadOverlayKit } from '@kelva/ui/overlayKit'
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError } from '../../core/server/api'
import { ensureNamespaces } from '../../core/texts/i18n'
import { AsyncConfirmDialog } from './AsyncConfirmDialog'

beforeAll(() => Promise.all([preloadOverlayKit(), ensureNamespaces(['community'])]).then(() => {}))

const refusal = new ApiError(409, 'CONFLICT', 'Sütunda açık kart var.')

/**
 * Closing unmounts the dialog, so its absence from the document shows that it has called its close
 * handler.
 */
function Page({ onConfirm }: { onConfirm: () => Promise<unknown> }) {
  const [isAsking, setIsAsking] = useState(true)
  return (
    isAsking && (
      <AsyncConfirmDialog
        title="Silinsin mi?"
        confirmLabel="Sil"
        onConfirm={onConfirm}
        onClose={() => setIsAsking(false)}
      />
    )
  )
}

const open = async (onConfirm: () => Promise<unknown>) => {
  const { rerender } = render(<Page onConfirm={onConfirm} />, { wrapper: ToastProvider })
  return {
    confirm: await screen.findByRole<HTMLButtonElement>('button', { name: 'Sil' }),
    // Only the page is replaced by nothing; the wrapper stays, so a toast can still appear.
    leavePage: () => rerender(null),
  }
}

test('one action runs at a time, and the dialog can only be left once it has succeeded', async () => {
  // Replaced by the promise's own resolver once the action is called, so the test decides when it
  // ends.
  let finish = () => {}
  const onConfirm = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const { confirm } = await open(onConfirm)
  // Both clicks arrive before the next render.
  const { click } = confirm
  click.call(confirm)
  click.call(confirm)
  // The disabled cancel button shows that the pending state has been rendered; only then does
  // Escape test anything.
  await waitFor(() => expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Vazgeç' }).disabled).toBe(true))
  fireEvent.keyDown(confirm, { key: 'Escape' })
  expect(screen.queryByRole('dialog')).not.toBeNull()
  expect(onConfirm).toHaveBeenCalledTimes(1)
  finish()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

test('the second click of a double click does not confirm the warning that the first one has caused', async () => {
  const onConfirm = vi.fn(async () => {
    throw refusal
  })
  const { confirm } = await open(onConfirm)
  await userEvent.click(confirm)
  await screen.findByText(refusal.message)
  // Browsers count the clicks of a series in "detail": 2 is the second of a double click and must
  // be ignored, 1 is a new decision and confirms again.
  fireEvent.click(confirm, { detail: 2 })
  expect(onConfirm).toHaveBeenCalledTimes(1)
  fireEvent.click(confirm, { detail: 1 })
  await waitFor(() => expect(onConfirm).toHaveBeenCalledTimes(2))
})

test('a failed action leaves the dialog open and usable with the reason, and the focus where it was', async () => {
  let fail = (_: Error) => {}
  const { confirm, leavePage } = await open(() => new Promise((_, reject) => (fail = reject)))
  await userEvent.click(confirm)
  await waitFor(() => expect(confirm.disabled).toBe(true))
  // Like browsers with a disabled button.
  confirm.blur()
  await act(async () => fail(refusal))
  expect((await screen.findByRole('alert')).textContent).toBe('Sütunda açık kart var.')
  // The focus was lost while the button was disabled and has to return to it after the failure.
  await waitFor(() => expect(document.activeElement).toBe(confirm))
  expect(confirm.disabled).toBe(false)

  // A user who has left the page meanwhile sees it as well.
  await userEvent.click(confirm)
  leavePage()
  await act(async () => fail(refusal))
  // The dialog has gone with the page, so this alert is found outside it; it needs only to contain
  // the reason.
  expect((await screen.findByRole('alert')).textContent).toContain('Sütunda açık kart var.')
})
