import { act, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { test, vi } from 'vitest'
import { Modal } from './components/Modal/Modal'

const load = vi.hoisted(() => ({ fails: true }))
vi.mock('./overlays/kit', () => {
  if (load.fails) throw new Error('offline')
  return { ModalLayer: ({ open }: { open: boolean }) => open && <p>dialog</p> }
})

function Page() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setOpen(!open)}>
        {open ? 'is open' : 'is closed'}
      </button>
      <Modal open={open} onOpenChange={setOpen} title="x" />
    </>
  )
}

test('a dialog whose code could not be loaded closes again, and its next opening tries again', async () => {
  render(<Page />)
  act(() => screen.getByText('is closed').click())
  await screen.findByText('is closed')

  load.fails = false
  act(() => screen.getByText('is closed').click())
  await screen.findByText('dialog')
})
