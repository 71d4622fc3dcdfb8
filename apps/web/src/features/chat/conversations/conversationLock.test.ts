/*
 * Runs the lock decision for a conversation through a table of cases, where a row overrides some
 * default reasons and names the lock that must come out. The rows pin the precedence: a
 * deactivated account wins over a refusal, and a friendship overrides both an old record and an
 * older refused message.
 */
import type { DmChannel, User } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { conversationLock } from './conversationLock'

const other = { id: '2', username: 'irem', displayName: 'İrem' } as User
const dm = (fields: Partial<DmChannel> = {}): DmChannel => ({
  ...{ id: '10', type: 'DM', communityId: null, recipients: [other], lastMessageId: null },
  ...fields,
})
const refused = { canMessage: false, reason: 'refused' }
/**
 * `since` counts as well as the type: a refused message with friendsSince null is outdated for a
 * friend since '2026-05-03', while equal dates keep the lock.
 */
const friendSince = (since: string) => ({ type: 'FRIEND' as const, since })

test.each([
  ['an open conversation', dm(), {}, null],
  ['somebody who takes no messages', dm(refused), {}, 'refused'],
  ['a friend, whatever the old record says', dm(refused), { relationship: friendSince('2026-05-01') }, null],
  ['a closed account says so first', dm(refused), { other: { ...other, deactivated: true } }, 'deactivated'],
  ['a message that was refused', dm(), { refused: { friendsSince: null } }, 'refused'],
  [
    'a refusal from before the friendship',
    dm(),
    { refused: { friendsSince: null }, relationship: friendSince('2026-05-03') },
    null,
  ],
  [
    'a refusal among friends',
    dm(),
    { refused: { friendsSince: '2026-05-03' }, relationship: friendSince('2026-05-03') },
    'refused',
  ],
])('%s', (_, conversation, reasons, lock) => {
  // The row's reasons are spread last so that they replace these defaults.
  expect(conversationLock({ conversation, other, relationship: undefined, refused: null, ...reasons })).toBe(lock)
})
