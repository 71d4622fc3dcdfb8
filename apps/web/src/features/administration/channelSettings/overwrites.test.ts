import { permissionMask } from '@kelva/contract/permissions'
import type { PermissionOverwrite } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { channelOf } from '../../../core/realtime/fixtures'
import {
  type EditableOverwrite,
  editOverwrite,
  givingFirst,
  type OverwriteEdits,
  overwriteRequests,
  overwritesById,
  withEdits,
  withoutSaved,
} from './overwrites'

const VIEW = permissionMask('VIEW_CHANNEL')
const SEND = permissionMask('SEND_MESSAGES')
const CINEMA = permissionMask('HOST_CINEMA')
/** A right of a newer server. */
const UNKNOWN = 1n << 60n
const EVERYONE = '5'
const ROLE = '50'

const stored = (id: string, allow: bigint, deny = 0n): PermissionOverwrite => ({
  id,
  type: 'ROLE',
  allow: String(allow),
  deny: String(deny),
})
const role = (allow: bigint, deny = 0n): EditableOverwrite => ({ type: 'ROLE', allow, deny })
const baseOf = (...overwrites: PermissionOverwrite[]) => overwritesById(channelOf('5', '51', { overwrites }))
const put = (targetId: string, allow: bigint, deny = 0n) => ({
  targetId,
  method: 'PUT',
  body: { type: 'ROLE', allow: String(allow), deny: String(deny) },
})
const remove = (targetId: string) => ({ targetId, method: 'DELETE' })

test.each<[string, PermissionOverwrite[], [string, EditableOverwrite | null][], unknown[]]>([
  ['a first rule', [], [[EVERYONE, role(0n, VIEW)]], [put(EVERYONE, 0n, VIEW)]],
  ['a rule taken away', [stored(ROLE, VIEW)], [[ROLE, null]], [remove(ROLE)]],
  ['everything set back', [stored(ROLE, VIEW, SEND)], [[ROLE, role(0n)]], [remove(ROLE)]],
  ['a role that was only added', [], [[ROLE, role(0n)]], []],
  [
    'a role that was added and removed again',
    [],
    [
      [ROLE, role(0n)],
      [ROLE, null],
    ],
    [],
  ],
  [
    'a change and back',
    [stored(ROLE, VIEW)],
    [
      [ROLE, role(VIEW | SEND)],
      [ROLE, role(VIEW)],
    ],
    [],
  ],
  ['a stored rule without effect', [stored(ROLE, 0n)], [], []],
  [
    'rights that this version does not know, and those above 32 bits',
    [stored(ROLE, VIEW | UNKNOWN)],
    [[ROLE, role(VIEW | UNKNOWN | CINEMA)]],
    [put(ROLE, VIEW | UNKNOWN | CINEMA)],
  ],
])('what is sent after %s', (_, overwrites, steps, requests) => {
  const base = baseOf(...overwrites)
  const edits = steps.reduce<OverwriteEdits>((all, [id, next]) => editOverwrite(base, all, id, next), new Map())
  expect(overwriteRequests(base, withEdits(base, edits))).toEqual(requests)
})

test('what another administrator sets on the same role meanwhile stays set', () => {
  const edits = editOverwrite(baseOf(stored(ROLE, VIEW)), new Map(), ROLE, role(VIEW | SEND))
  const theirs = baseOf(stored(ROLE, 0n, CINEMA))
  expect(withEdits(theirs, edits).get(ROLE)).toEqual(role(SEND, CINEMA))
  // The same flag set to opposite values: it is as the user has it, and not both.
  const opposite = baseOf(stored(ROLE, VIEW, SEND))
  expect(withEdits(opposite, edits).get(ROLE)).toEqual(role(VIEW | SEND))
})

test('after a save only what was edited while it ran is left', () => {
  const base = baseOf()
  const saved = editOverwrite(base, editOverwrite(base, new Map(), EVERYONE, role(0n, SEND)), ROLE, role(SEND))
  const later = editOverwrite(base, saved, ROLE, role(SEND | VIEW))
  expect([...withoutSaved(later, saved).keys()]).toEqual([ROLE])
})

test.each([
  ['an administrator', true, [ROLE, EVERYONE, '60']],
  ['somebody whose own rights are at stake', false, [ROLE, '60', EVERYONE]],
])('when %s closes a channel, those who are let in never lose it', (_, isAdmin, order) => {
  const base = baseOf(stored(EVERYONE, SEND), stored('60', SEND))
  const targets = new Map([
    [EVERYONE, role(SEND, VIEW)],
    ['60', null],
    [ROLE, role(VIEW)],
  ])
  const requests = givingFirst(overwriteRequests(base, targets), base, EVERYONE, isAdmin)
  expect(requests.map(({ targetId }) => targetId)).toEqual(order)
})
