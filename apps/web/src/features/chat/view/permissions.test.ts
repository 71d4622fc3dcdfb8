/*
 * Checks how a permission mask and a thread's state turn into the rights of a conversation's view
 * and into the composer's text keys. Each row of the table passes through channelPermissions
 * first, and its result goes on to threadNotice and threadLock, so the right to write and the two
 * texts are checked against each other.
 */
import { PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import { expect, test } from 'vitest'
import { channelPermissions, conversationPermissions } from './permissions'
import { threadLock, threadNotice } from './threadTexts'

/**
 * The flags are bigints, so the sum has to start at 0n; a plain 0 would throw when the two are
 * mixed.
 */
const mask = (...names: PermissionName[]) => names.reduce((all, name) => all | PERMISSION_FLAGS[name], 0n)
const MEMBER = mask('VIEW_CHANNEL', 'SEND_MESSAGES', 'SEND_MESSAGES_IN_THREADS', 'READ_MESSAGE_HISTORY')

test.each([
  ['a member in a locked thread', MEMBER, { locked: true, archived: false }, false, null, 'thread.locked'],
  [
    'a moderator in a locked thread',
    MEMBER | mask('MANAGE_THREADS'),
    { locked: true, archived: false },
    true,
    'thread.lockedModNotice',
    null,
  ],
  ['a member in an archived thread', MEMBER, { locked: false, archived: true }, true, 'thread.archivedNotice', null],
  ['a member in a thread that is both', MEMBER, { locked: true, archived: true }, false, null, 'thread.archivedLocked'],
])('%s', (_, rights, state, mayWrite, notice, lock) => {
  const thread = state as Parameters<typeof threadNotice>[0]
  const perms = channelPermissions(rights, 'THREAD_PUBLIC', thread)
  expect([perms.send, threadNotice(thread, perms), threadLock(thread, perms)]).toEqual([mayWrite, notice, lock])
})

test('threads start in text channels only, and a conversation needs no moderator', () => {
  const rights = MEMBER | mask('CREATE_PUBLIC_THREADS', 'CREATE_POLLS')
  expect(channelPermissions(rights, 'TEXT', null)).toMatchObject({ createThreads: true, createPolls: true, pin: false })
  // The rights are those of the line above, so the channel type alone makes the difference.
  expect(channelPermissions(rights, 'VOICE', null).createThreads).toBe(false)
  expect(conversationPermissions(true)).toMatchObject({ send: false, pin: true, manage: false, createThreads: false })
})
