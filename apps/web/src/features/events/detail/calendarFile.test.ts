/*
 * Checks the text of the calendar file and the name it is saved under. A fixed event, link and
 * clock make the output the same in each run, and the helpers undo the folding so that whole lines
 * can be compared.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { buildEventIcs, calendarFileName } from './calendarFile'

const LINK = 'https://kelva.example/c/5/events/1'
const event = {
  id: '1',
  communityId: '5',
  name: 'Film, Dizi; Sohbet',
  description: '',
  location: null,
  community: { name: 'Sinema' },
  channel: { id: '7', name: 'Büyük Salon' },
  startsAt: '2026-01-05T17:00:00.000Z',
  endsAt: null,
} as unknown as ScheduledEvent
/**
 * The last argument is the current time, here 0, which gives the DTSTAMP of 1 January 1970.
 */
const fileOf = (fields: Partial<ScheduledEvent>) => buildEventIcs({ ...event, ...fields }, LINK, 0)
/**
 * Folds must be removed before splitting, since each contains a line break itself.
 */
const unfolded = (file: string) => file.replaceAll('\r\n ', '').split('\r\n')

// Without an end the event lasts one hour, so 17:00 gives a DTEND of 18:00.
test('the file says what, when and where, with an alarm', () => {
  expect(unfolded(fileOf({}))).toEqual([
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//KELVA//Events//TR',
    'CALSCALE:GREGORIAN',
    'METHOD:PUBLISH',
    'BEGIN:VEVENT',
    expect.stringMatching(/^UID:1@[\w.]+$/),
    'DTSTAMP:19700101T000000Z',
    'DTSTART:20260105T170000Z',
    'DTEND:20260105T180000Z',
    'SUMMARY:Film\\, Dizi\\; Sohbet',
    `DESCRIPTION:${LINK}`,
    'LOCATION:Sinema · Büyük Salon',
    `URL:${LINK}`,
    'BEGIN:VALARM',
    'TRIGGER:-PT15M',
    'ACTION:DISPLAY',
    'DESCRIPTION:Film\\, Dizi\\; Sohbet',
    'END:VALARM',
    'END:VEVENT',
    'END:VCALENDAR',
    '',
  ])
})

test('long texts are folded without losing a character, and no text can begin a new line of the file', () => {
  // An emoji at every place where a line may be folded.
  for (let before = 0; before < 80; before++) {
    // With 61 letters before it, the emoji begins at index 73 of the line, so a cut at 74 would
    // halve it and must move to 73.
    const description = `${'a'.repeat(before)}🎬\r\n${'b'.repeat(80)}\nEND:VEVENT\\`
    const file = fileOf({ description })
    // A continued piece has up to 74 characters and the space before it, hence 75.
    expect(Math.max(...file.split('\r\n').map((line) => line.length))).toBeLessThanOrEqual(75)
    expect(file.isWellFormed() && file.split('\r\n').every((line) => line.isWellFormed())).toBe(true)
    expect(unfolded(file)).toContain(
      `DESCRIPTION:${'a'.repeat(before)}🎬\\n${'b'.repeat(80)}\\nEND:VEVENT\\\\\\n\\n${LINK}`,
    )
  }
})

// Each run of other characters becomes one hyphen, so three question marks give a single one.
test.each([
  ['Film, Dizi; Sohbet', 'Film-Dizi-Sohbet.ics'],
  ['Çay ☕ & Şiir', 'Çay-Şiir.ics'],
  ['???', '-.ics'],
  ['', 'etkinlik.ics'],
  ['x'.repeat(90), `${'x'.repeat(40)}.ics`],
])('"%s" is saved as %s', (name, file) => {
  expect(calendarFileName(name)).toBe(file)
})
