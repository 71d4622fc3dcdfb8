/*
 * Checks which sentence a caught error becomes, first for the generic texts and then for the
 * community screens, and how often failed reads are repeated. Language, loaded namespaces and
 * permission words are shared by the whole module, so the order inside the tests matters: several
 * expectations hold only before or after a load.
 */
import { renderHook } from '@testing-library/react'
import { afterEach, beforeAll, expect, test } from 'vitest'
import { ensureNamespaces, i18nReady, setLanguage } from '../texts/i18n'
import { ApiError, type ApiErrorDetails } from './api'
import { apiErrorText, loadPermissionInfo, useApiErrorText } from './errorTexts'
import { queryClient } from './queryClient'

/**
 * The message stands for the Turkish words of the server, so a test that gets it back knows that
 * no text of the app was chosen.
 */
const error = (code: string, details?: ApiErrorDetails, retryAfter?: number, status = 400) =>
  new ApiError(status, code, 'Sunucunun sözü', details, retryAfter)

beforeAll(() => i18nReady)
afterEach(() => setLanguage('tr'))

// A wait of 0.2 seconds is rounded up to 1. The end of the suspension is formatted in the local
// time zone, so 12:00 UTC reads 15:00 only where the clock is three hours ahead. 'soon' gives an
// invalid date, and the text without an end is used.
test.each([
  ['no error of ours', new TypeError('x'), 'Bir şeyler ters gitti. Tekrar dene.'],
  ['a wait is rounded up', error('RATE_LIMITED', {}, 0.2), 'Çok hızlı gidiyorsun. 1 saniye sonra tekrar dene.'],
  ['without a wait the server speaks', error('RATE_LIMITED'), 'Sunucunun sözü'],
  [
    'a suspension with its end and reason',
    error('ACCOUNT_SUSPENDED', { until: '2026-05-03T12:00:00Z', reason: 'Spam' }),
    'Hesabın KELVA ekibi tarafından 3 Mayıs 2026 15:00 tarihine kadar askıya alındı. Gerekçe: Spam',
  ],
  [
    'a suspension whose end cannot be read',
    error('ACCOUNT_SUSPENDED', { until: 'soon' }),
    'Hesabın KELVA ekibi tarafından süresiz olarak askıya alındı.',
  ],
  ['the reason why nobody can register', error('REGISTRATION_CLOSED', { message: { tr: 'Yarın' } }), 'Yarın'],
])('%s', (_, caught, text) => {
  expect(apiErrorText(caught)).toBe(text)
})

test('in English nobody reads the server’s Turkish', async () => {
  await setLanguage('en')
  // The reason is looked up before the code, so the more exact text wins over that of CONFLICT.
  expect(apiErrorText(error('CONFLICT', { reason: 'USERNAME_TAKEN' }))).toBe('This username is taken.')
  expect(apiErrorText(error('ODD'), 'No such code.')).toBe('No such code.')
  expect(apiErrorText(error('ODD'))).toBe('Something went wrong. Try again.')
})

test('community screens have words of their own once their texts are there', async () => {
  const { result, rerender } = renderHook(() => useApiErrorText())
  // The community texts are not loaded yet, so the server's message has to do.
  expect(result.current(error('BANNED'))).toBe('Sunucunun sözü')
  await ensureNamespaces(['community'])
  // The hook has to run again to hand out a function that uses the loaded texts.
  rerender()
  const text = (...parts: Parameters<typeof error>) => result.current(error(...parts))
  expect(text('BANNED')).toBe('Bu topluluktan yasaklandın.')
  expect(text('RATE_LIMITED')).toContain('5 saniye')
  // 61 seconds are just over one minute and are rounded up to 2.
  expect(text('FORBIDDEN', { reason: 'ACCOUNT_TOO_NEW', retryAfter: 61 })).toContain('2 dakika')
  expect(text('CONFLICT')).toBe('Sunucunun sözü')
  // The label is still missing, so the text without a name is used; this call also starts loading
  // the words.
  expect(text('MISSING_PERMISSIONS', { permission: 'BAN_MEMBERS' })).toBe('Bunu yapmak için iznin yok.')
  await loadPermissionInfo()
  expect(text('MISSING_PERMISSIONS', { permission: 'BAN_MEMBERS' })).toContain('“Üyeleri yasakla”')
  // Every object inherits toString, so a plain lookup would find something; only the object's own
  // names count.
  expect(text('MISSING_PERMISSIONS', { permission: 'toString' })).toBe('Bunu yapmak için iznin yok.')

  await setLanguage('en')
  rerender()
  // The error still carries its Turkish message, which is dropped in English.
  expect(text('CONFLICT')).toBe('Something went wrong. Try again.')
  expect(text('LIMIT_REACHED', { limit: 250 })).toBe('You reached the limit (250).')
  expect(text('ODD')).toBe('Something went wrong. Try again.')
  expect(text('ODD', {}, undefined, 502)).toBe('The server ran into a problem. Try again in a moment.')
})

test('reads are repeated twice, unless the server refused them', () => {
  const retry = queryClient.getDefaultOptions().queries?.retry as (failures: number, caught: Error) => boolean
  // Counts the requests: the first number of failures at which retry says no, plus one. A no after
  // 2 failures means 3 requests; 0 would mean that it never gave up.
  const attempts = (caught: Error) => [0, 1, 2, 3].findIndex((failures) => !retry(failures, caught)) + 1
  expect(attempts(error('UNKNOWN_CHANNEL', {}, undefined, 404))).toBe(1)
  expect(attempts(error('NETWORK', {}, undefined, 0))).toBe(3)
  expect(attempts(error('DOWN', {}, undefined, 503))).toBe(3)
})
