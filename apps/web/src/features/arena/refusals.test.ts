import { renderHook } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { ApiError } from '../../core/server/api'
import { ensureNamespaces, i18n } from '../../core/texts/i18n'
import { useRefusalText } from './refusals'

afterEach(async () => void (await i18n.changeLanguage('tr')))

test.each([
  ['tr', 409, 'busy', 'Başka bir takımdasın.'],
  ['en', 409, 'busy', 'You are in another team right now'],
  ['en', 403, 'restricted', 'A moderator restricted your Arena access.'],
  ['en', 409, 'party_size', 'Başka bir takımdasın.'],
  ['en', 0, undefined, "Can't reach the server. Check your connection."],
] as const)('in %s, a refusal %i because of %s reads %s', async (language, status, reason, text) => {
  await i18n.changeLanguage(language)
  await ensureNamespaces(['arena', 'community'])
  const { result } = renderHook(useRefusalText)
  const error = new ApiError(status, status ? 'CONFLICT' : 'NETWORK', 'Başka bir takımdasın.', { reason })
  expect(result.current(error)).toBe(text)
})
