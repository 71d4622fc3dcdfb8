/*
 * Table-driven checks of the request schemas in `./moderationRequests`: one table lists inputs
 * that must parse, the other inputs that must be refused. Accepted inputs are compared with the
 * parsed result, so defaults and transforms are tested too, while refused ones are compared by the
 * path of their first issue and, in some rows, its message. The rows share small base objects and
 * change one detail at a time.
 */
import { expect, test } from 'vitest'
import type { z } from 'zod'
import { MAX_TIMEOUT_SECONDS } from './moderation'
import * as shapes from './moderationRequests'

const report = { targetType: 'MESSAGE', targetId: '7', reason: 'SPAM' }
/**
 * Has no `durationSec`, so it is refused as it stands; rows that need a valid timeout have to add
 * one.
 */
const timeout = { userId: '7', action: 'TIMEOUT' }

test.each<[string, z.ZodType, unknown, object]>([
  ['a report without details', shapes.reportCreateSchema, report, { ...report, details: '' }],
  ['a report that nobody has any more', shapes.reportPatchSchema, { assigneeId: null }, { assigneeId: null }],
  [
    'an action without a reason, which closes its report',
    shapes.moderationCaseCreateSchema,
    { userId: '7', action: 'KICK', reportId: '9' },
    { reason: '', resolveReport: true, deleteMessageSeconds: 0 },
  ],
  [
    'the longest timeout',
    shapes.moderationCaseCreateSchema,
    { ...timeout, durationSec: MAX_TIMEOUT_SECONDS },
    { durationSec: 2_419_200 },
  ],
  ['an alert that is off', shapes.safetySettingsPatchSchema, { raidJoinThreshold: 0 }, { raidJoinThreshold: 0 }],
  ['roles with empty pieces', shapes.prunePreviewQuerySchema, { days: '30', roles: '1, ,22,' }, { roles: ['1', '22'] }],
  ['no roles', shapes.prunePreviewQuerySchema, {}, { days: 7, roles: [] }],
])('%s is read, with defaults for what was left out', (_, shape, given, read) => {
  // `toMatchObject` ignores extra properties, so a row lists just the fields it is about. Arrays
  // must still match in full: '1, ,22,' splits into four pieces, and the two blank ones must be
  // gone to leave ['1', '22'].
  expect(shape.parse(given)).toMatchObject(read)
})

const { reportCreateSchema, reportPatchSchema, moderationCaseCreateSchema, safetySettingsPatchSchema } = shapes
const tooLong = { ...timeout, durationSec: MAX_TIMEOUT_SECONDS + 1 }
const blankNote = { userId: '7', action: 'NOTE', reason: '  ' }
/**
 * Written out although the schema builds it from `RAID_LIMITS`, so changing those limits means
 * changing this text too.
 */
const noThreshold = 'Eşik 0 (kapalı) veya 3–1000 olmalı.'

test.each<[string, z.ZodType, unknown, string, string?]>([
  ['too many details', reportCreateSchema, { ...report, details: 'x'.repeat(1001) }, 'details'],
  ['a change of nothing', reportPatchSchema, {}, '', 'Değişiklik yok.'],
  ['a timeout without an end', moderationCaseCreateSchema, timeout, 'durationSec', 'Zaman aşımı süresi gerekli.'],
  ['a timeout under a minute', moderationCaseCreateSchema, { ...timeout, durationSec: 59 }, 'durationSec'],
  ['a timeout over 28 days', moderationCaseCreateSchema, tooLong, 'durationSec'],
  [
    'the deletion of no message',
    moderationCaseCreateSchema,
    { userId: '7', action: 'DELETE_MESSAGE' },
    'messageId',
    'Silinecek mesaj gerekli.',
  ],
  ['a note of spaces', moderationCaseCreateSchema, blankNote, 'reason', 'Not boş olamaz.'],
  ['a threshold of 2', safetySettingsPatchSchema, { raidJoinThreshold: 2 }, 'raidJoinThreshold', noThreshold],
  ['a threshold of 1001', safetySettingsPatchSchema, { raidJoinThreshold: 1001 }, 'raidJoinThreshold', noThreshold],
  ['a broken threshold', safetySettingsPatchSchema, { raidJoinThreshold: 3.5 }, 'raidJoinThreshold'],
  ['a role without a number', shapes.prunePreviewQuerySchema, { roles: '1,x' }, 'roles.1', 'Geçersiz rol kimliği.'],
])('%s is refused', (_, shape, given, field, message) => {
  const issue = shape.safeParse(given).error?.issues[0]
  // If the input is accepted, there is no issue and this compares undefined with the field, which
  // fails even for the '' of a whole-object issue. In 'roles.1' the 1 is the index in the split
  // list.
  expect(issue?.path.join('.')).toBe(field)
  if (message) expect(issue?.message).toBe(message)
})
