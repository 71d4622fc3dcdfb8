/** The values of an event form, their errors, and the request. */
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
  /** In the user's time zone, in the form of a date-and-time field. */
  start: string
  /** External events always have an end, whatever the value is. */
  hasEnd: boolean
  end: string
  cover: { id: Snowflake; preview: string } | null
  removeCover: boolean
  /** The times of an edited event: they count until the user changes the field. */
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

/** The end that a form proposes until the user chooses one. */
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
 * The instant in a field. An unchanged one is the event's own: the field cannot express seconds, nor which of the two
 * same hours in autumn is meant.
 */
const instantOf = (local: string, own: IsoTime | null | undefined, zone: string): IsoTime | null =>
  own && formatZonedLocal(own, zone) === local ? own : parseZonedLocal(local, zone)

const startOf = (draft: EventDraft, zone: string) => instantOf(draft.start, draft.own?.startsAt, zone)
const endOf = (draft: EventDraft, zone: string) => instantOf(draft.end, draft.own?.endsAt, zone)

export const sendsEnd = ({ type, hasEnd }: EventDraft): boolean => type === 'EXTERNAL' || hasEnd

/** The errors that prevent saving; empty when there are none. The start of a `live` event cannot be wrong. */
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
    // Without a start, no end is too early or too late.
    const end = Date.parse(endOf(draft, zone) ?? '')
    if (Number.isNaN(end)) problems.end = 'endInvalid'
    else if (end <= start) problems.end = 'endBeforeStart'
    else if (end - start > EVENT_LIMITS.longestMs) problems.end = 'endTooLong'
    else if (live && end <= now) problems.end = 'endPast'
  }
  return problems
}

/** Whether the type and the place of the event are chosen. */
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
