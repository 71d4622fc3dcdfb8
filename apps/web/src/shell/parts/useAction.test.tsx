import { Button, ToastProvider } from '@kelva/ui'
import { act, render, screen, waitFor } from '@testing-library/react'
import { beforeAll, expect, test } from 'vitest'
import { ApiError } from '../../core/server/api'
import { ensureNamespaces } from '../../core/texts/i18n'
import { useAction } from './useAction'

beforeAll(() => ensureNamespaces(['community']))

interface Request {
  key: string
  answer: (name: string) => void
  lose: () => void
}
const requests: Request[] = []
const send = (key: string) =>
  new Promise<string>((answer, reject) => {
    requests.push({ key, answer, lose: () => reject(new ApiError(0, 'NETWORK', '')) })
  })

function Invite({ name }: { name: string }) {
  const { run } = useAction('Davet edilemedi.')
  const invite = () => run(send, { asked: name, done: (made) => `${made} davet edildi.` })
  return <Button onClick={invite}>{name}</Button>
}

test('a button sends once at a time, and its old failure leaves when it is pressed again', async () => {
  render(
    <ToastProvider>
      <Invite name="Ece" />
      <Invite name="Can" />
    </ToastProvider>,
  )
  const press = (name: string) => act(async () => screen.getByText(name).click())
  await press('Ece')
  await press('Ece')
  expect(requests).toHaveLength(1)
  await act(async () => requests[0]!.lose())
  expect((await screen.findByRole('alert')).textContent).toContain('Davet edilemedi.')

  // Another button's success says nothing about this one.
  await press('Can')
  await act(async () => requests[1]!.answer('Can'))
  await screen.findByText('Can davet edildi.')
  screen.getByRole('alert')

  await press('Ece')
  await waitFor(() => expect(screen.queryByRole('alert')).toBeNull())
  await act(async () => requests[2]!.answer('Ece'))
  await screen.findByText('Ece davet edildi.')
  expect(requests[2]!.key).toBe(requests[0]!.key)
  expect(requests[1]!.key).not.toBe(requests[0]!.key)
})
