/*
 * Checks that a popover's trigger opens and closes its dialog by pointer and by key, with a plain
 * button and with a Chip. It also checks that a trigger can veto the opening by preventing the
 * default of its own click.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test } from 'vitest'
import { preloadOverlayKit } from '../../overlayKit'
import { Chip } from '../Chip/Chip'
import { Popover } from './Popover'

// Vitest takes a function returned from beforeAll as a teardown, so the empty then drops whatever
// the preload resolves to.
beforeAll(() => preloadOverlayKit().then(() => {}))

test('the trigger opens and closes it, unless its own handler prevents that', async () => {
  const content = (
    <Popover label="Ayrıntılar" trigger={<button type="button">Aç</button>}>
      içerik
    </Popover>
  )
  const { unmount } = render(content)
  const trigger = screen.getByRole('button', { name: 'Aç' })
  await userEvent.click(trigger)
  const dialog = await screen.findByRole('dialog', { name: 'Ayrıntılar' })
  // The trigger names the content's id only while open, which ties the two together for assistive
  // technology.
  expect(trigger.getAttribute('aria-controls')).toBe(dialog.id)
  await userEvent.click(trigger)
  expect(screen.queryByRole('dialog')).toBeNull()
  unmount()

  render(
    <Popover
      trigger={
        <button type="button" onClick={(event) => event.preventDefault()}>
          Kapalı
        </button>
      }
    >
      içerik
    </Popover>,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Kapalı' }))
  // The state is read from the trigger, which changes with the open state itself and does not
  // depend on a layer having been drawn.
  expect(screen.getByRole('button', { name: 'Kapalı' }).getAttribute('aria-expanded')).toBe('false')
})

test('a chip can be the trigger, by pointer and key', async () => {
  render(<Popover trigger={<Chip>Süz</Chip>}>içerik</Popover>)
  const chip = screen.getByRole('button', { name: 'Süz' })
  await userEvent.click(chip)
  await screen.findByRole('dialog')
  // Focus goes back to the chip first, since the key press must reach the trigger and not the open
  // content.
  chip.focus()
  await userEvent.keyboard('{Enter}')
  expect(screen.queryByRole('dialog')).toBeNull()
})
