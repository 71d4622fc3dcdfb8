/*
 * Tests the registration page through its labels and texts, with the server replaced: configure
 * answers the fetch of the registration settings, and spies on api stand for the calls of the
 * form. They cover the username that is derived from the display name, the checks before sending,
 * the place of each error and the request that finally goes out. fillIn completes a valid form
 * except for the year, which each caller chooses. Session and language are shared state and are
 * reset around every test.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../core/account/session'
import { ApiError, api } from '../core/server/api'
import { focusFirstWrongField } from '../core/start/firstWrongField'
import { setLanguage } from '../core/texts/i18n'
import { RegisterPage } from './RegisterPage'
import { openScreen } from './testScreen'

/**
 * Throws if no field has the label, so a missing field fails here. The cast gives access to value
 * and selectionStart.
 */
const field = (name: string) => screen.getByLabelText(name) as HTMLInputElement

/**
 * Replaces the whole value in one event instead of typing key by key, which suits the fields for
 * month and year too.
 */
const fill = (name: string, value: string) => fireEvent.change(field(name), { target: { value } })
const submit = () => userEvent.click(screen.getByRole('button', { name: 'Hesap oluştur' }))

/**
 * The given settings are spread last and can override registrationOpen. Each call builds a new
 * Response, because a body can be read just once.
 */
const configure = (config: object) =>
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ registrationOpen: true, ...config }))

/**
 * Leaves the username alone, so it is derived from the display name. The click toggles the
 * checkbox: a second call on the same form would take the consent back.
 */
async function fillIn(year: string) {
  fill('E-posta', ' Deniz@Ornek.Test ')
  fill('Görünen ad', 'Mavi Dağ 42')
  fill('Şifre', 'uzun sifre')
  fill('Ay', '6')
  fill('Yıl', year)
  await userEvent.click(screen.getByRole('checkbox'))
  await submit()
}

beforeEach(() => useSessionStore.getState().clear(false))
afterEach(() => setLanguage('tr'))

test('the username follows the display name until somebody touches it', async () => {
  configure({})
  await openScreen(<RegisterPage />)
  fill('Görünen ad', 'Mavi Dağ 42')
  // The ğ is folded to g, capitals become small and spaces turn into dots.
  expect(field('Kullanıcı adı').value).toBe('mavi.dag.42')
  // Emptying the field counts as touching it, so the display name typed next must not fill it
  // again.
  fill('Kullanıcı adı', '')
  fill('Görünen ad', 'Mavi')
  expect(field('Kullanıcı adı').value).toBe('')
  fill('Kullanıcı adı', 'DENIZ.')
  expect(field('Kullanıcı adı').value).toBe('deniz.')
  expect(screen.getByRole('alert').textContent).toContain('Türkçe karakter olmadan')
})

test('a capital letter inside the username leaves the caret where it is', async () => {
  configure({})
  await openScreen(<RegisterPage />)
  fill('Kullanıcı adı', 'deniz')
  const username = field('Kullanıcı adı')
  // Starts between "de" and "niz". After the A the caret must stand behind "dea", so that the
  // underscore gives "dea_niz" with the caret at 4. Had it jumped to the end, the result would be
  // "deaniz_".
  await userEvent.type(username, 'A_', { initialSelectionStart: 2, initialSelectionEnd: 2 })
  expect(username.value).toBe('dea_niz')
  expect(username.selectionStart).toBe(4)
})

test('in English every error of the form is in English', async () => {
  await setLanguage('en')
  configure({})
  await openScreen(<RegisterPage />)
  fill('Username', 'a')
  await userEvent.click(screen.getByRole('button', { name: 'Create account' }))
  // The list follows the order of the fields on the page and is exact, so an additional alert
  // would fail the test as well.
  expect(screen.getAllByRole('alert').map(({ textContent }) => textContent)).toEqual([
    'Enter a valid email address.',
    'Enter a display name.',
    'Usernames are 2–32 characters: letters a–z, numbers, dots and underscores.',
    'Use at least 8 characters.',
    'Choose the month and year you were born.',
    'You need to accept the terms to continue.',
  ])
})

test('after wrong answers the focus goes to the first of them, unless the person has moved on', async () => {
  // Works outside the rendered page, so it has to be stopped at the end or it would go on into
  // later tests.
  const stop = focusFirstWrongField()
  configure({})
  // Set anew by every request, so each call of refuse below concerns the latest submission.
  let refuse: (error: ApiError) => void = () => {}
  vi.spyOn(api, 'post').mockImplementation(
    () =>
      new Promise((_, reject) => {
        refuse = reject
      }),
  )
  const taken = new ApiError(409, 'CONFLICT', 'Bu kullanıcı adı alınmış.', { field: 'username' })
  await openScreen(<RegisterPage />)
  await submit()
  // An empty form is stopped by the checks in the page. The email is the first field that is
  // wrong.
  await waitFor(() => expect(document.activeElement).toBe(field('E-posta')))
  await fillIn('1999')
  refuse(taken)
  await waitFor(() => expect(document.activeElement).toBe(field('Kullanıcı adı')))
  await submit()
  // Moves the focus while the request is still unanswered; the refusal that follows must not pull
  // it away.
  await userEvent.click(field('Şifre'))
  refuse(taken)
  expect(await screen.findByText('Bu kullanıcı adı alınmış.')).toBeTruthy()
  expect(document.activeElement).toBe(field('Şifre'))
  stop()
})

test('an empty form sends nothing, and the date of birth speaks in its own words', async () => {
  configure({ signupMinAge: 18 })
  const post = vi.spyOn(api, 'post')
  await openScreen(<RegisterPage />)
  // Also makes sure that the settings have arrived before the form is submitted.
  expect(await screen.findByText(/en az 18 yaşında/)).toBeTruthy()
  await submit()
  expect(screen.getByText('Doğum tarihinin ayını ve yılını seç.')).toBeTruthy()
  expect(screen.getByText('Kullanım şartlarını kabul etmelisin.')).toBeTruthy()
  expect(post).not.toHaveBeenCalled()

  // A corrected field is no longer marked.
  await userEvent.click(screen.getByRole('checkbox'))
  // The error of the terms goes as soon as they are accepted, while the password, still unchanged,
  // stays marked.
  expect(screen.queryByText('Kullanım şartlarını kabul etmelisin.')).toBeNull()
  expect(field('Şifre').getAttribute('aria-invalid')).toBe('true')
  fill('Şifre', 'uzun sifre')
  expect(field('Şifre').getAttribute('aria-invalid')).toBeNull()
})

test('the cleaned form is sent, and a refusal is shown at its field', async () => {
  configure({})
  // Three answers for three submissions in a row: a taken username, a refused age and a session.
  const post = vi
    .spyOn(api, 'post')
    .mockRejectedValueOnce(new ApiError(409, 'TAKEN', 'Bu kullanıcı adı alınmış.', { field: 'username' }))
    .mockRejectedValueOnce(new ApiError(403, 'UNDERAGE', '', { minAge: 16, field: 'dateOfBirth' }))
    .mockResolvedValueOnce({ kind: 'session', accessToken: 'a', user: { id: '1' } })
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(undefined)
  // Read before the method is replaced, so that the other options stay real and just the time zone
  // is fixed.
  const here = Intl.DateTimeFormat().resolvedOptions()
  vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockReturnValue({ ...here, timeZone: 'Europe/London' })
  await openScreen(<RegisterPage />)
  await fillIn('1999')
  // toEqual allows no further fields. The email was typed with spaces and capitals and is expected
  // without them.
  expect(post.mock.calls[0]?.[1]).toEqual({
    email: 'deniz@ornek.test',
    displayName: 'Mavi Dağ 42',
    username: 'mavi.dag.42',
    password: 'uzun sifre',
    dateOfBirth: { year: 1999, month: 6 },
    acceptTerms: true,
    locale: 'tr',
    platform: 'web',
  })
  await waitFor(() => expect(field('Kullanıcı adı').getAttribute('aria-invalid')).toBe('true'))
  await submit()
  // The refusal has an empty message, so this text must have been built from its minAge of 16.
  expect(await screen.findByText(/en az 16 yaşında/)).toBeTruthy()
  // Sending again removed the error of the previous answer.
  expect(field('Kullanıcı adı').getAttribute('aria-invalid')).toBeNull()
  await submit()
  await waitFor(() => expect(useSessionStore.getState().status).toBe('authenticated'))
  // The account gets the time zone of the device.
  expect(patch.mock.calls.map(([, body]) => body)).toEqual([{ timezone: 'Europe/London' }])
})

test('a person who is too young is told before anything is sent', async () => {
  configure({})
  const post = vi.spyOn(api, 'post')
  await openScreen(<RegisterPage />)
  // A birth year ten years back means an age of nine or ten, whatever the current month, and so
  // lies below the limit of 15.
  await fillIn(String(new Date().getFullYear() - 10))
  expect(screen.getByText(/Üzgünüz.*en az 15 yaşında/)).toBeTruthy()
  expect(post).not.toHaveBeenCalled()
})

test('while registration is closed there is no form', async () => {
  // Without a message from the server the page has to fall back on its own text.
  configure({ registrationOpen: false, registrationClosedMessage: null })
  await openScreen(<RegisterPage />)
  expect(await screen.findByText('Yeni kayıtlar şu an kapalı.')).toBeTruthy()
  expect(screen.queryByRole('button', { name: 'Hesap oluştur' })).toBeNull()
})
