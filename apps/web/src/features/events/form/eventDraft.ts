/** What an event form holds, what is wrong with it, and what it sends. */
import type { EventCreateRequest, EventUpdateRequest } from '@kelva/contract/eventRequests'
import { EVENT_LIMITS, type EventType } from '@kelva/contract/events'
import type { IsoTime, ScheduledEvent, Snowflake } from '@kelva/contract/records'
import { defaultEventStart, formatZonedLocal, parseZonedLocal, shiftZonedLocal } from '../../../core/events/eventTime'

const USUAL_LENGTH_MINUTES = 120

export interface EventDraft {
  type: EventType
  /** Empty while none is chosen. */
  channelId: Snowflake
  location: string
  name: string
  description: string
  /** On the clock of the user's time zone, as a date-and-time field holds it. */
  start: string
  /** External events always have an end, whatever this says. */
  hasEnd: boolean
  end: string
  cover: { id: Snowflake; preview: string } | null
  removeCover: boolean
  /** The times that an edited event has: they hold until somebody writes another one into the field. */
  own?: Pick<ScheduledEvent, 'startsAt' | 'endsAt'>
}

export type DraftField = 'name' | 'location' | 'channel' | 'start' | 'end'

export type DraftProblem =
  | 'nameRequired'
  | 'locationRequired'
  | 'channelRequired'
  | 'startInvalid'
  | 'startPast'
  | 'endInvalid'
  | 'endBeforeStart'
  | 'endTooLong'
  | 'endPast'

export type DraftProblems = Partial<Record<DraftField, DraftProblem>>

/** The end that a form proposes, for as long as nobody has chosen one. */
export const usualEnd = (start: string, zone: string): string => shiftZonedLocal(start, USUAL_LENGTH_MINUTES, zone)

export function newDraft(channelId: Snowflake | undefined, now: number, zone: string): EventDraft {
  const start = defaultEventStart(now, zone)
  return {
    type: 'VOICE',
    channelId: channelId ?? '',
    location: '',
    name: '',
    description: '',
    start,
    hasEnd: false,
    end: usualEnd(start, zone),
    cover: null,
    removeCover: false,
  }
}

export function draftOf(event: ScheduledEvent, zone: string): EventDraft {
  const { type, name, description, startsAt, endsAt } = event
  const start = formatZonedLocal(startsAt, zone)
  return {
    type,
    channelId: event.channelId ?? '',
    location: event.location ?? '',
    name,
    description,
    start,
    hasEnd: endsAt !== null,
    end: endsAt ? formatZonedLocal(endsAt, zone) : usualEnd(start, zone),
    cover: null,
    removeCover: false,
    own: { startsAt, endsAt },
  }
}

/**
 * The instant that a field stands for. An untouched one is the event's own: an hour that autumn has twice, and seconds,
 * are lost on the way through the field.
 */
const instantOf = (local: string, own: IsoTime | null | undefined, zone: string): IsoTime | null =>
  own && formatZonedLocal(own, zone) === local ? own : parseZonedLocal(local, zone)

const startOf = (draft: EventDraft, zone: string) => instantOf(draft.start, draft.own?.startsAt, zone)
const endOf = (draft: EventDraft, zone: string) => instantOf(draft.end, draft.own?.endsAt, zone)

export const sendsEnd = ({ type, hasEnd }: EventDraft): boolean => type === 'EXTERNAL' || hasEnd

/** What keeps the draft from being saved; nothing when it can be. The start of a `live` event is a fact. */
export function validateDraft(draft: EventDraft, zone: string, now: number, live = false): DraftProblems {
  const problems: DraftProblems = {}
  if (!draft.name.trim()) problems.name = 'nameRequired'
  if (draft.type === 'EXTERNAL') {
    if (!draft.location.trim()) problems.location = 'locationRequired'
  } else if (!draft.channelId) problems.channel = 'channelRequired'

  const start = Date.parse(startOf(draft, zone) ?? '')
  if (Number.isNaN(start)) problems.start = 'startInvalid'
  else if (!live && start < now - EVENT_LIMITS.lateStartMs) problems.start = 'startPast'

  if (sendsEnd(draft)) {
    // Without a start nothing is too early or too late.
    const end = Date.parse(endOf(draft, zone) ?? '')
    if (Number.isNaN(end)) problems.end = 'endInvalid'
    else if (end <= start) problems.end = 'endBeforeStart'
    else if (end - start > EVENT_LIMITS.longestMs) problems.end = 'endTooLong'
    else if (live && end <= now) problems.end = 'endPast'
  }
  return problems
}

/** Whether the kind of event and its place are chosen. */
export const isPlaced = ({ channel, location }: DraftProblems): boolean => !channel && !location

export function createRequest(draft: EventDraft, zone: string): EventCreateRequest {
  const { name, description, type, channelId, location, cover } = draft
  return {
    name: name.trim(),
    description,
    type,
    startsAt: startOf(draft, zone)!,
    ...(type === 'EXTERNAL' ? { location: location.trim() } : { channelId }),
    ...(sendsEnd(draft) && { endsAt: endOf(draft, zone) }),
    ...(cover && { coverAttachmentId: cover.id }),
  }
}

export function updateRequest(draft: EventDraft, zone: string, live: boolean): EventUpdateRequest {
  const { name, description, type, channelId, location, cover, removeCover } = draft
  const isOutside = type === 'EXTERNAL'
  return {
    name: name.trim(),
    description,
    ...(!live && { type, channelId: isOutside ? null : channelId, startsAt: startOf(draft, zone)! }),
    location: isOutside ? location.trim() : null,
    endsAt: sendsEnd(draft) ? endOf(draft, zone) : null,
    ...((cover || removeCover) && { coverAttachmentId: cover?.id ?? null }),
  }
}
