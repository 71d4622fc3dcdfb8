/*
 * Drives the login page through its rendered form, with api.post replaced, and checks where each
 * outcome of a sign-in leads: an error text, the code page, a dialog or the panel that waits for a
 * device. Most tests prepare answers with server, open the page and call signIn, which types fixed
 * credentials and presses the button. The session store and the language are shared between tests,
 * so hooks reset both. Elements are found by their Turkish labels, except in the test that
 * switches to English.
 */
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Route, Routes } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../core/account/session'
import { ApiError, api } from '../core/server/api'
import { setLanguage } from '../core/texts/i18n'
import { LoginPage } from './LoginPage'
import { openScreen } from './testScreen'

/** Answers the calls by path; an Error refuses, a list answers one after the other. */
function server(answers: Record<string, unknown>) {
  // The mock is async, so a thrown Error reaches the page as a rejected promise, just as a failed
  // request would. A path without a prepared answer resolves with undefined.
  return vi.spyOn(api, 'post').mockImplementation(async (path) => {
    const prepared = answers[path]
    // shift removes the answer from the list that the test passed in, so a list of three serves
    // three calls and a fourth gets undefined.
    const answer = Array.isArray(prepared) ? prepared.shift() : prepared
    if (answer instanceof Error) throw answer
    return answer
  })
}

async function signIn() {
  const user = userEvent.setup()
  // The spaces around the name are deliberate: the first test expects them in the request.
  await user.type(screen.getByLabelText('E-posta veya kullanıcı adı'), ' deniz ')
  await user.type(screen.getByLabelText('Şifre'), 'gizli')
  await user.click(screen.getByRole('button', { name: 'Giriş yap' }))
  return user
}

/**
 * Runs out 900,000 ms, or 15 minutes, after this module is loaded, far beyond the length of a
 * test.
 */
const challenge = {
  kind: 'device-verification',
  challenge: 'c'.repeat(20),
  email: 'd•••@kelva.test',
  expiresAt: new Date(Date.now() + 900_000).toISOString(),
  pollIntervalMs: 60_000,
}

// A session left by one test would otherwise be there when the next one opens the page.
beforeEach(() => useSessionStore.getState().clear(false))
// The labels typed into signIn are Turkish, so a test that leaves English behind would break the
// next.
afterEach(() => setLanguage('tr'))

test('the typed text is sent unchanged, and a refusal is shown under the password', async () => {
  const post = server({ '/auth/login': new ApiError(401, 'INVALID_CREDENTIALS', 'Şifre hatalı.') })
  await openScreen(<LoginPage />)
  await signIn()
  // The second argument of the call is the request body. toMatchObject lets it hold further
  // fields.
  expect(post.mock.calls[0]?.[1]).toMatchObject({ login: ' deniz ', password: 'gizli', reactivate: true })
  expect(await screen.findByRole('alert')).toHaveProperty('textContent', 'Şifre hatalı.')
})

test('a two-step sign-in continues with its ticket, which is not in the address', async () => {
  server({ '/auth/login': { kind: 'mfa', ticket: 'very-secret-ticket' } })
  const { address } = await openScreen(<LoginPage />, '/login?next=%2Fc%2F5')
  await signIn()
  // An exact comparison: neither the ticket nor the next parameter may show up in the new address.
  await waitFor(() => expect(address()).toBe('/mfa'))
})

test('people who have opened another page meanwhile are not led back to enter a code', async () => {
  // Filled with the resolver of the pending request below, so that the test decides when the
  // server answers. The empty function is a starting value for the type checker.
  let answer: (outcome: unknown) => void = () => {}
  vi.spyOn(api, 'post').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve
    }),
  )
  // The catch-all route stands for the other pages, so a click on a link really takes LoginPage
  // off the screen while its request is still out.
  const pages = (
    <Routes>
      <Route path="/login" element={<LoginPage />} />
      <Route path="*" element="Başka bir sayfa" />
    </Routes>
  )
  const { address } = await openScreen(pages, '/login')
  const user = await signIn()
  await user.click(screen.getByRole('link', { name: 'Şifreni mi unuttun?' }))
  // act lets the promise callbacks and state updates finish. Without it the address would be
  // compared before a wrong redirect had a chance to happen.
  await act(async () => answer({ kind: 'mfa', ticket: 'ticket' }))
  expect(address()).toBe('/forgot')
})

test('in English a refusal is English, whatever the server calls it', async () => {
  await setLanguage('en')
  // The first two refusals share the status 401 and differ in their code, the third is a 503. All
  // carry Turkish messages, none of which may reach an English page.
  server({
    '/auth/login': [
      new ApiError(401, 'INVALID_CREDENTIALS', 'Şifre hatalı.'),
      new ApiError(401, 'SOMETHING_NEW', 'Şifre hatalı.'),
      new ApiError(503, 'DOWN', 'Sunucu kapalı.'),
    ],
  })
  await openScreen(<LoginPage />)
  await userEvent.type(screen.getByLabelText('Email or username'), 'deniz')
  await userEvent.type(screen.getByLabelText('Password'), 'gizli')
  const texts = []
  for (let attempt = 0; attempt < 3; attempt++) {
    await userEvent.click(screen.getByRole('button', { name: 'Log in' }))
    texts.push((await screen.findByRole('alert')).textContent)
  }
  const wrong = 'Wrong email, username or password.'
  expect(texts).toEqual([wrong, wrong, 'Something unexpected happened. Try again in a moment.'])
})

test('if restoring an account leads to another offer, that one is shown', async () => {
  server({
    '/auth/login': { kind: 'reactivate', ticket: 'first' },
    '/auth/restore': [
      { kind: 'restore', ticket: 'second', deletionScheduledAt: '2026-03-01T12:00:00Z' },
      new ApiError(400, 'INVALID_TOKEN', 'Süresi dolmuş.'),
    ],
  })
  await openScreen(<LoginPage />)
  const user = await signIn()
  await user.click(await screen.findByRole('button', { name: 'Yeniden etkinleştir' }))
  // The page adds 30 days to the time from the server: 1 March plus 30 days is 31 March. Both
  // sides format in the local zone, so the test does not depend on the machine.
  const date = new Date('2026-03-31T12:00:00Z').toLocaleDateString()
  expect(await screen.findByText(new RegExp(date))).toBeTruthy()
  await user.click(screen.getByRole('button', { name: 'Hesabımı geri yükle' }))
  // The refusal has to appear inside the dialog, which therefore must still be open.
  expect(screen.getByRole('dialog').contains(await screen.findByText('Süresi dolmuş.'))).toBe(true)
})

test.each([
  [
    'the link was used in another browser',
    { status: 'expired', reason: 'signed-in-elsewhere' },
    /başka bir tarayıcıda tamamlandı/,
    'Tekrar giriş yap',
  ],
  ['the server has forgotten the request', new ApiError(410, 'GONE', 'İstek kapandı.'), 'İstek kapandı.', 'Giriş yap'],
])('waiting for a device ends when %s', async (_, answer, text, button) => {
  // One row ends the wait by a regular answer, the other by a failed poll, so both ways back to
  // the form are covered.
  server({ '/auth/login': challenge, '/auth/device-verification/poll': answer })
  await openScreen(<LoginPage />)
  await signIn()
  expect(await screen.findByText(text)).toBeTruthy()
  expect(screen.getByRole('button', { name: button })).toBeTruthy()
  // The form was replaced by the panel in between. The password survives because its state belongs
  // to the page and not to the form.
  expect(screen.getByLabelText('Şifre')).toHaveProperty('value', 'gizli')
})

test('the mailed link can be sent again once a minute, until none is left', async () => {
  server({
    '/auth/login': challenge,
    '/auth/device-verification/poll': { status: 'pending' },
    '/auth/device-verification/resend': [
      new ApiError(500, 'INTERNAL', 'Gönderilemedi.'),
      { expiresAt: challenge.expiresAt, resendsLeft: 0 },
    ],
  })
  await openScreen(<LoginPage />)
  const user = await signIn()
  const resend = await screen.findByRole('button', { name: 'E-postayı tekrar gönder' })
  await user.click(resend)
  expect(await screen.findByText('Gönderilemedi.')).toBeTruthy()
  // The failed attempt must not have started the minute of waiting, or this click would have no
  // effect and the next text would not appear.
  await user.click(resend)
  expect(await screen.findByText(/Yeni bir bağlantı gönderdik/)).toBeTruthy()
  expect(screen.queryByText('Gönderilemedi.')).toBeNull()
  // No resends are left after the second answer, so the button has to be off.
  expect(resend).toHaveProperty('disabled', true)
})
