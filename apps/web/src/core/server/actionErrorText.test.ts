import { afterEach, expect, test } from 'vitest'
import { i18n } from '../texts/i18n'
import { actionErrorText } from './actionErrorText'
import { ApiError } from './api'

afterEach(async () => void (await i18n.changeLanguage('tr')))

const OWN = { message: { tr: 'Reklam yok.', en: 'No ads.' } }

test.each([
  ['tr', OWN, 'Reklam yok.'],
  ['en', OWN, 'No ads.'],
  ['tr', undefined, 'Olmaz.'],
  ['en', undefined, 'Not sent.'],
] as const)('in %s, an answer with the details %o reads %s', async (language, details, text) => {
  await i18n.changeLanguage(language)
  expect(actionErrorText(new ApiError(403, 'AUTOMOD_BLOCKED', 'Olmaz.', details), 'Not sent.')).toBe(text)
})
