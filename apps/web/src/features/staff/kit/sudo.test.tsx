/*
 * Exercises the code question through clicks in a routed app, with the request to `/staff/sudo`
 * mocked. Each button hands a mocked change to `run`, and its answer or error lands in `outcomes`
 * under the button's name, so a missing name means that the change is still waiting. Before each
 * test both changes are set to be refused once and then to succeed; tests that need another order
 * extend or replace that queue.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useLocation } from 'react-router'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoCancelledError, SudoProvider, useSudo } from './sudo'

const codeNeeded = () => new ApiError(403, 'STAFF_SUDO_REQUIRED', '')

/** Two changes that can run at the same time, and their results. */
let outcomes: Record<string, unknown>
const actions: Record<string, ReturnType<typeof vi.fn<() => Promise<string>>>> = {}

function Changes() {
  const { run } = useSudo()
  return ['one', 'other'].map((name) => (
    <button
      key={name}
      type="button"
      onClick={() =>
        run(actions[name]!).then(
          (answer) => Object.assign(outcomes, { [name]: answer }),
          (error) => Object.assign(outcomes, { [name]: error }),
        )
      }
    >
      {name}
    </button>
  ))
}

/** People cannot reach the page under the dialog, but they may have clicked just before it opened. */
const press = (name: string) => screen.getByText(name).click()

beforeAll(() => ensureNamespaces(['staff']))
beforeEach(async () => {
  vi.restoreAllMocks()
  outcomes = {}
  for (const name of ['one', 'other']) {
    actions[name] = vi.fn(async () => `${name} done`)
    actions[name].mockRejectedValueOnce(codeNeeded())
  }
})

/**
 * The key gives each path its own provider. `/staff` and `/staff/users` share one route, so
 * without the key the provider would stay mounted and its waiting changes would not be cancelled.
 */
function Console() {
  return (
    <SudoProvider key={useLocation().pathname}>
      <Changes />
    </SudoProvider>
  )
}

const open = () =>
  openApp(
    [
      { path: '/staff/*', element: <Console /> },
      { path: '/home', element: <p>home</p> },
    ],
    '/staff',
  )

test('one code serves every waiting change, and a wrong one only asks again', async () => {
  await open()
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(403, 'INVALID_MFA_CODE', ''))
  post.mockResolvedValue({} as never)
  press('one')
  press('other')
  const field = await screen.findByRole('textbox', { name: 'Doğrulama kodu' })
  await userEvent.type(field, 'yedek-0001{Enter}')
  expect((await screen.findByRole('alert')).textContent).toContain('Kod hatalı')
  // A wrong code must leave both changes waiting, neither finished nor cancelled.
  expect(outcomes).toEqual({})
  // In the form of the authenticator app.
  await userEvent.clear(field)
  // Pasted in one go with its space; the request checked below must contain `123456`.
  await userEvent.paste('123 456')
  await userEvent.type(field, '{Enter}')
  await waitFor(() => expect(outcomes).toEqual({ one: 'one done', other: 'other done' }))
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(post.mock.calls.at(-1)).toEqual(['/staff/sudo', { code: '123456' }])
})

test('a refusal that arrives after the code does not ask for a second one', async () => {
  await open()
  vi.spyOn(api, 'post').mockResolvedValue({} as never)
  let refuse = () => {}
  actions.other!.mockReset().mockResolvedValue('other done')
  // This refusal is held back until `refuse` is called, after a code was accepted for `one`. `run`
  // then sees that the count of accepted codes has grown from 0 to 1, and repeats the change
  // without asking.
  actions.other!.mockImplementationOnce(() => new Promise((_, reject) => (refuse = () => reject(codeNeeded()))))
  press('one')
  press('other')
  await userEvent.type(await screen.findByRole('textbox'), '123456{Enter}')
  await waitFor(() => expect(outcomes).toEqual({ one: 'one done' }))
  refuse()
  await waitFor(() => expect(outcomes).toEqual({ one: 'one done', other: 'other done' }))
})

test('a change that is refused again after the code fails, without a third try', async () => {
  await open()
  vi.spyOn(api, 'post').mockResolvedValue({} as never)
  // Joins the refusal queued in `beforeEach`, so the first try and the repeat after the code both
  // fail.
  actions.one!.mockRejectedValueOnce(codeNeeded())
  press('one')
  await userEvent.type(await screen.findByRole('textbox'), '123456{Enter}')
  await waitFor(() => expect(outcomes.one).toMatchObject({ code: 'STAFF_SUDO_REQUIRED' }))
  expect(actions.one).toHaveBeenCalledTimes(2)
})

// The number says how many notices must appear: 0 for Escape, where the person closed the
// question, and 1 after leaving. Two changes are cancelled then, but their toasts share one id.
test.each([
  ['thinking better of it', 0, async () => userEvent.keyboard('{Escape}')],
  ['going to another page', 1, async ({ go }: Awaited<ReturnType<typeof open>>) => go('/staff/users')],
  ['leaving the console', 1, async ({ go }: Awaited<ReturnType<typeof open>>) => go('/home')],
])('%s cancels every waiting change; people who may not have seen the question are told', async (_, told, leave) => {
  const app = await open()
  press('one')
  press('other')
  await screen.findByRole('dialog')
  await leave(app)
  await waitFor(() => expect(Object.keys(outcomes)).toHaveLength(2))
  for (const outcome of Object.values(outcomes)) expect(outcome).toBeInstanceOf(SudoCancelledError)
  expect(screen.queryByRole('dialog')).toBeNull()
  await waitFor(() => expect(screen.queryAllByText('Son değişikliğin tamamlanamadı')).toHaveLength(told))
})

test('when a code is needed after the person has left, the next page does not ask for it, but reports the unsaved change', async () => {
  const { go } = await open()
  let refuse = () => {}
  // `mockReset` also drops the refusal queued in `beforeEach`; with it, the dialog would open
  // before the person leaves.
  actions.one!.mockReset().mockImplementation(() => new Promise((_, reject) => (refuse = () => reject(codeNeeded()))))
  press('one')
  await go('/staff/users')
  refuse()
  // The original refusal comes through, not a `SudoCancelledError`: the change was not yet waiting
  // for a code when the page was left, so there was nothing to cancel.
  await waitFor(() => expect(outcomes.one).toMatchObject({ code: 'STAFF_SUDO_REQUIRED' }))
  expect(await screen.findByText('Son değişikliğin tamamlanamadı')).toBeDefined()
  expect(screen.queryByRole('dialog')).toBeNull()
})
