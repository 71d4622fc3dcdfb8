/*
 * Checks the pure functions of the event draft: the values a form starts with, the errors it
 * reports and the bodies it sends. The clock and the zone are fixed and passed in, so the results
 * do not depend on the machine. Cases start from a valid draft or a stored event and change only
 * the fields they are about.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { createRequest, draftOf, type EventDraft, newDraft, updateRequest, validateDraft } from './eventDraft'

const ZONE = 'Europe/Istanbul'
const NOW = Date.parse('2026-03-04T14:20:05+03:00')
const draft = (fields: Partial<EventDraft> = {}): EventDraft => ({
  ...newDraft('7', NOW, ZONE),
  name: 'Film',
  ...fields,
})
/**
 * Sets no end: the one from newDraft is 18:00 the day before this start, so validation cases must
 * bring their own.
 */
const outside = { type: 'EXTERNAL', location: 'Moda', start: '2026-03-05T20:00' } as const

// At 14:20:05 the draft proposes 16:00 to 18:00. Istanbul is three hours ahead of UTC, so 16:00 is
// sent as 13:00Z.
test('a new event begins at a full hour, and sends an end only when it has one', () => {
  const first = draft({ name: ' Film ' })
  expect([first.start, first.end]).toEqual(['2026-03-04T16:00', '2026-03-04T18:00'])
  const sent = { name: 'Film', description: '', type: 'VOICE', channelId: '7', startsAt: '2026-03-04T13:00:00.000Z' }
  expect(createRequest(first, ZONE)).toEqual(sent)
  expect(createRequest({ ...first, hasEnd: true }, ZONE)).toEqual({ ...sent, endsAt: '2026-03-04T15:00:00.000Z' })
  expect(createRequest({ ...first, type: 'EXTERNAL', location: ' Moda ' }, ZONE)).toEqual({
    ...{ name: 'Film', description: '', type: 'EXTERNAL', location: 'Moda' },
    ...{ startsAt: sent.startsAt, endsAt: '2026-03-04T15:00:00.000Z' },
  })
})

// The boolean says whether the event is live. 14:20 is five seconds before NOW and passes; 14:18
// is 125 seconds before and fails. Exactly seven days are still allowed, one minute more is not.
test.each<[string, Partial<EventDraft>, boolean, object]>([
  ['a start half a minute ago', { start: '2026-03-04T14:20' }, false, {}],
  ['a start two minutes ago', { start: '2026-03-04T14:18' }, false, { start: 'startPast' }],
  ['the same of a live event', { start: '2026-03-04T14:18' }, true, {}],
  ['no name and no channel', { name: ' ', channelId: '' }, false, { name: 'nameRequired', channel: 'channelRequired' }],
  ['no place outside', { type: 'EXTERNAL', location: ' ' }, false, { location: 'locationRequired' }],
  ['no times', { start: '', hasEnd: true, end: '' }, false, { start: 'startInvalid', end: 'endInvalid' }],
  ['an end at the start', { ...outside, end: outside.start }, false, { end: 'endBeforeStart' }],
  ['an end a week later', { ...outside, end: '2026-03-12T20:00' }, false, {}],
  ['an end after more than a week', { ...outside, end: '2026-03-12T20:01' }, false, { end: 'endTooLong' }],
  [
    'a live event that should have ended',
    { start: '2026-03-04T12:00', hasEnd: true, end: '2026-03-04T14:00' },
    true,
    { end: 'endPast' },
  ],
])('%s', (_, fields, live, problems) => {
  expect(validateDraft(draft(fields), ZONE, NOW, live)).toEqual(problems)
})

/**
 * In Berlin the fields read 02:30 for the start and 02:00 for the end, although the end is half an
 * hour later. Only the stored instants keep that order.
 */
const event = {
  ...{ type: 'VOICE', channelId: '7', location: null, name: 'Film', description: 'x' },
  // Half past two occurs twice that night in Berlin; this is the first time.
  ...{ startsAt: '2026-10-25T00:30:00.000Z', endsAt: '2026-10-25T01:00:00.000Z' },
} as ScheduledEvent

// Validation passes because unchanged fields give back the event's own instants. The live body
// leaves out type, channelId and startsAt, which are fixed by then.
test('a renamed event keeps its time and place', () => {
  const renamed = { ...draftOf(event, 'Europe/Berlin'), name: 'Gece' }
  expect(validateDraft(renamed, 'Europe/Berlin', NOW)).toEqual({})
  const { startsAt, endsAt } = event
  const body = { name: 'Gece', description: 'x', location: null, endsAt }
  expect(updateRequest(renamed, 'Europe/Berlin', false)).toEqual({ ...body, type: 'VOICE', channelId: '7', startsAt })
  expect(updateRequest(renamed, 'Europe/Berlin', true)).toEqual(body)
})

// toMatchObject compares just the listed fields. In the last case both cover fields are set, and
// the new id must win over the removal.
test.each<[string, Partial<EventDraft>, object]>([
  ['a move outside leaves the channel', { ...outside, channelId: '7' }, { channelId: null, location: 'Moda' }],
  ['a move to a channel leaves the place', { channelId: '8', location: 'Moda' }, { channelId: '8', location: null }],
  ['the end goes', { hasEnd: false }, { endsAt: null }],
  ['the cover goes', { removeCover: true }, { coverAttachmentId: null }],
  ['a new cover wins', { removeCover: true, cover: { id: '9', preview: '' } }, { coverAttachmentId: '9' }],
])('%s', (_, fields, sent) => {
  expect(updateRequest({ ...draftOf(event, ZONE), ...fields }, ZONE, false)).toMatchObject(sent)
})
