/*
 * Runs request bodies through the schemas and looks at either the cleaned value or the first
 * complaint, since callers are shown messages in Turkish.
 */
import { expect, test } from 'vitest'
import * as shapes from './socialRequests'

const ids = (count: number) => Array.from({ length: count }, (_, index) => String(index + 1))

test('a username is read as people write it', () => {
  // Trimming comes first, so the @ is at the start when it is stripped; folding then lowers the
  // case.
  expect(shapes.FriendRequest.parse({ username: ' @INFO ' })).toEqual({ username: 'info' })
  // Without its @ one character is left, below the minimum of 2.
  expect(shapes.FriendRequest.safeParse({ username: '@a' }).success).toBe(false)
})

const ONE_OF_TWO = 'recipientId veya recipientIds alanlarından yalnızca biri gönderilmeli.'

// An undefined complaint means that the body passes. Nine recipients pass and ten fail, one below
// the group limit.
test.each([
  [{ recipientId: '2' }, undefined],
  [{ recipientIds: ids(9), name: ' Ada ' }, undefined],
  [{}, ONE_OF_TWO],
  [{ recipientId: '2', recipientIds: ['3'] }, ONE_OF_TWO],
  [{ recipientIds: ids(10) }, expect.any(String)],
  [{ recipientId: '02' }, 'Geçersiz kimlik.'],
])('a conversation with %j', (given, complaint) => {
  expect(shapes.OpenConversationRequest.safeParse(given).error?.issues[0]?.message).toEqual(complaint)
})

test('a change names at least one field, even if only to clear it', () => {
  expect(shapes.GroupPatch.safeParse({}).error?.issues[0]?.message).toBe('Değiştirilecek bir alan gönder.')
  expect(shapes.GroupPatch.safeParse({ name: null }).success).toBe(true)
  expect(shapes.CommunityPrivacyPatch.safeParse({}).error?.issues[0]?.message).toBe('Değiştirilecek bir ayar seç.')
  expect(shapes.CommunityPrivacyPatch.safeParse({ allowDms: null }).success).toBe(true)
})
