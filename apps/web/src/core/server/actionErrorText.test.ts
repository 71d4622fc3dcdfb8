import { afterEach, expect, test } from 'vitest'
import { i18n } from '../texts/i18n'
import { actionErrorText } from './actionErrorText'
import { ApiError } from './api'

afterEach(async () => void (await i18n.changeLanguage('tr')))

const OWN = { message: { tr: 'Reklam yok.', en: 'No ads.' } }

test.each([
  ['tr', 'AUTOMOD_BLOCKED', OWN, 'Reklam yok.'],
  ['en', 'AUTOMOD_BLOCKED', OWN, 'No ads.'],
  ['tr', 'AUTOMOD_BLOCKED', undefined, 'Olmaz.'],
  ['en', 'AUTOMOD_BLOCKED', undefined, 'Not sent.'],
  ['en', 'NETWORK', undefined, 'Can’t reach the server. Check your connection.'],
] as const)('in %s, an answer %s with the details %o reads %s', async (language, code, details, text) => {
  await i18n.changeLanguage(language)
  expect(actionErrorText(new ApiError(403, code, 'Olmaz.', details), 'Not sent.')).toBe(text)
})
