/** An event as a calendar file for other programs (RFC 5545). */

import { HOUR_MS } from '@kelva/contract/durations'
import type { IsoTime, ScheduledEvent } from '@kelva/contract/records'
import { eventPath } from '../../../core/events/eventLook'
import { linkOrigin, WEB_APP_ORIGIN } from '../../../core/host/config'

const FILE_NAME_LENGTH = 40
const LINE_LENGTH = 74
const LINE_BREAK = '\r\n'

/** The same in every build, so that calendars recognise an event that they already have. */
const calendarUidDomain = new URL(WEB_APP_ORIGIN).hostname

/** The address of the event's page, for sharing. */
export const eventLink = (event: Pick<ScheduledEvent, 'communityId' | 'id'>): string => linkOrigin + eventPath(event)

export function calendarFileName(name: string): string {
  const plain = [...name.replace(/[^\p{L}\p{N}]+/gu, '-')].slice(0, FILE_NAME_LENGTH).join('')
  return `${plain || 'etkinlik'}.ics`
}

const dateTime = (instant: IsoTime | number) =>
  new Date(instant)
    .toISOString()
    .replace(/[-:]/g, '')
    .replace(/\.\d{3}/, '')

const escaped = (text: string) =>
  text
    // The file may contain no other control characters.
    .replace(/(?![\n\t])\p{Cc}/gu, '')
    .replaceAll('\\', '\\\\')
    .replaceAll('\n', '\\n')
    .replaceAll(',', '\\,')
    .replaceAll(';', '\\;')

/** Long lines are continued after a line break and a space, which readers remove again. */
function folded(line: string): string {
  const pieces: string[] = []
  for (let start = 0; start < line.length; ) {
    const end = start + LINE_LENGTH
    // Both halves of an emoji stay together.
    const isSplit = end < line.length && /[\uD800-\uDBFF]/.test(line.charAt(end - 1))
    pieces.push(line.slice(start, isSplit ? end - 1 : end))
    start = isSplit ? end - 1 : end
  }
  return pieces.join(`${LINE_BREAK} `)
}

export function buildEventIcs(event: ScheduledEvent, link: string, now: number = Date.now()): string {
  const { id, name, description, location, community, channel, startsAt, endsAt } = event
  const place = location ?? [community.name, channel?.name].filter(Boolean).join(' · ')
  const lines = [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//KELVA//Events//TR',
    'CALSCALE:GREGORIAN',
    'METHOD:PUBLISH',
    'BEGIN:VEVENT',
    `UID:${id}@${calendarUidDomain}`,
    `DTSTAMP:${dateTime(now)}`,
    `DTSTART:${dateTime(startsAt)}`,
    `DTEND:${dateTime(endsAt ?? Date.parse(startsAt) + HOUR_MS)}`,
    `SUMMARY:${escaped(name)}`,
    `DESCRIPTION:${escaped([description, link].filter(Boolean).join('\n\n'))}`,
    `LOCATION:${escaped(place)}`,
    `URL:${link}`,
    'BEGIN:VALARM',
    'TRIGGER:-PT15M',
    'ACTION:DISPLAY',
    `DESCRIPTION:${escaped(name)}`,
    'END:VALARM',
    'END:VEVENT',
    'END:VCALENDAR',
  ]
  return lines.map((line) => folded(line) + LINE_BREAK).join('')
}
