/*
 * Checks the pure functions that compare, merge, edit and order overwrites. Small builders make
 * stored records, whose masks are decimal strings, and editable ones, whose masks are bigints; two
 * more build the requests that are expected. The expected lists are compared whole, so the order
 * of requests and records counts as well as their content.
 */
import { permissionMask } from '@kelva/contract/permissions'
import type { PermissionOverwrite } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { channelOf } from '../../../core/realtime/fixtures'
import {
  byTarget,
  type EditableOverwrite,
  givingFirst,
  mergeOverwrites,
  type Overwrites,
  overwriteRequests,
  overwritesById,
  withEdit,
} from './overwrites'

const VIEW = permissionMask('VIEW_CHANNEL')
const SEND = permissionMask('SEND_MESSAGES')
const CONNECT = permissionMask('CONNECT')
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
/**
 * Goes through `overwritesById`, which drops rules without effect. A stored rule of 0 and 0 is
 * therefore absent from the base, and no DELETE is expected for it.
 */
const baseOf = (...overwrites: PermissionOverwrite[]) => overwritesById(channelOf('5', '51', { overwrites }))
const put = (targetId: string, allow: bigint, deny = 0n) => ({
  targetId,
  method: 'PUT',
  body: { type: 'ROLE', allow: String(allow), deny: String(deny) },
})
const remove = (targetId: string) => ({ targetId, method: 'DELETE' })

// The wanted side goes through `byTarget`, which keeps empty rules: one becomes a DELETE if the
// base has the target, and no request otherwise. The last case holds because the masks stay
// bigints and strings throughout; bit 60 next to low bits would not fit a number exactly.
test.each<[string, PermissionOverwrite[], PermissionOverwrite[], unknown[]]>([
  ['a first rule', [], [stored(EVERYONE, 0n, VIEW)], [put(EVERYONE, 0n, VIEW)]],
  ['a rule taken away', [stored(ROLE, VIEW)], [], [remove(ROLE)]],
  ['everything set back', [stored(ROLE, VIEW, SEND)], [stored(ROLE, 0n)], [remove(ROLE)]],
  ['a role that was only added', [], [stored(ROLE, 0n)], []],
  ['nothing, where a stored rule has no effect', [stored(ROLE, 0n)], [], []],
  [
    'rights that this version does not know, and those above 32 bits',
    [stored(ROLE, VIEW | UNKNOWN)],
    [stored(ROLE, VIEW | UNKNOWN | CINEMA)],
    [put(ROLE, VIEW | UNKNOWN | CINEMA)],
  ],
])('what is sent after %s', (_, before, wanted, requests) => {
  expect(overwriteRequests(baseOf(...before), byTarget(wanted))).toEqual(requests)
})

test.each<[string, PermissionOverwrite[], PermissionOverwrite[], PermissionOverwrite[], PermissionOverwrite[]]>([
  [
    'other flags of the same role',
    [stored(ROLE, VIEW)],
    [stored(ROLE, VIEW | SEND)],
    [stored(ROLE, 0n, CINEMA)],
    [stored(ROLE, SEND, CINEMA)],
  ],
  [
    'the same flag to the opposite',
    [stored(ROLE, VIEW)],
    [stored(ROLE, VIEW | SEND)],
    [stored(ROLE, VIEW, SEND)],
    [stored(ROLE, VIEW | SEND)],
  ],
  [
    'a role of their own, and one that I take away',
    [stored(ROLE, VIEW)],
    [stored(EVERYONE, SEND)],
    [stored(ROLE, VIEW | SEND), stored('60', VIEW)],
    [stored('60', VIEW), stored(EVERYONE, SEND)],
  ],
  ['nothing for a role that I leave alone', [stored(ROLE, VIEW)], [stored(ROLE, VIEW)], [], []],
])('another administrator sets %s meanwhile', (_, before, mine, theirs, both) => {
  expect(mergeOverwrites(before, mine, theirs)).toEqual(both)
})

test('people are added to a closed channel so that they come in, whatever is done first', () => {
  const everyone = { id: EVERYONE, permissions: VIEW | SEND }
  const edit = (before: Overwrites, current: Overwrites, ...change: [string, EditableOverwrite]) =>
    withEdit(before, current, change, everyone, VIEW | CONNECT)

  const open = baseOf(stored(EVERYONE, CONNECT), stored('60', 0n, SEND))
  const added = edit(open, open, ROLE, role(0n))
  expect(added.get(ROLE)).toEqual(role(0n))
  const emptied = edit(open, added, '60', role(0n))
  // Denying VIEW makes it newly closed. ROLE is not in the stored overwrites and is still empty,
  // so it receives VIEW; '60' was stored and then emptied by hand, so it stays empty.
  const closed = edit(open, emptied, EVERYONE, role(CONNECT, VIEW))
  expect(closed.get(ROLE)).toEqual(role(VIEW))
  expect(closed.get('60')).toEqual(role(0n))

  // VIEW was already lacking before this edit, so nothing is newly closed and the emptied ROLE is
  // left as it is. '70' is new in the list and gets all that is lacking, here VIEW.
  const refused = edit(open, closed, ROLE, role(0n))
  const another = edit(open, refused, '70', role(0n))
  expect([ROLE, '70'].map((id) => another.get(id))).toEqual([role(0n), role(VIEW)])
  expect(edit(baseOf(), baseOf(), ROLE, role(0n)).get(ROLE)).toEqual(role(CONNECT))
})

test.each([
  ['an administrator', true, [ROLE, EVERYONE, '60']],
  ['somebody whose own rights are at stake', false, [ROLE, '60', EVERYONE]],
])('when %s closes a channel, those who are let in never lose it', (_, isAdmin, order) => {
  const base = baseOf(stored(EVERYONE, SEND), stored('60', SEND))
  const targets = new Map([
    [EVERYONE, role(SEND, VIEW)],
    [ROLE, role(VIEW)],
  ])
  const requests = givingFirst(overwriteRequests(base, targets), base, EVERYONE, isAdmin)
  expect(requests.map(({ targetId }) => targetId)).toEqual(order)
})
