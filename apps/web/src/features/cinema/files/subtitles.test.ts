/*
 * Runs the subtitle reader on small texts written in place. One file is spelled as SubRip and as
 * WebVTT and must give identical cues. The other tests cover hostile input, single times and the
 * choice of the cue to show at a position.
 */
import { expect, test } from 'vitest'
import { findCue, parseCueTime, parseSubtitles } from './subtitles'

test('SubRip and WebVTT give the same cues', () => {
  // The BOM, the mixed line ends and the fraction "5", read as 500 ms, must not matter. Cue 3 is
  // dropped because it ends when it begins, and cue 4 because nothing is left after its tag is
  // removed.
  const subRip = [
    '\uFEFF1\r\n00:00:10,000 --> 00:00:12,5\r\n<i>Merhaba</i>\r\n{\\an8}\r\n - Selam!\r\n',
    // A separating line that is not completely empty.
    ' \t\r\n2\r\n00:00:05,000 --> 00:00:06,000\r\n{\\an8}Önce\r\n\r\n\r\n',
    '3\r\n00:00:09,000 --> 00:00:09,000\r\nYok\r\n\r\n4\r\n00:00:20,000 --> 00:00:21,000\r\n{\\an8}\r\n',
  ].join('')
  const webVtt = `WEBVTT - deneme

NOTE not a cue

STYLE
::cue { color: red }

intro
00:10.000 --> 00:12.500 line:0 align:start
<v Ayşe>Merhaba
- Selam!

00:05.000 --> 00:06.000
Önce`
  // Ordered by start, although both files give the cue at 10 seconds first.
  const cues = [
    { startMs: 5000, endMs: 6000, text: 'Önce' },
    { startMs: 10_000, endMs: 12_500, text: 'Merhaba\n- Selam!' },
  ]
  expect(parseSubtitles(subRip)).toEqual(cues)
  expect(parseSubtitles(webVtt)).toEqual(cues)
})

test('a file full of brackets that never close is read quickly', () => {
  // Comparing before the assertion keeps a failure from printing up to a million characters.
  for (const open of ['<', '{\\']) {
    const text = open.repeat(500_000)
    expect(parseSubtitles(`00:01.000 --> 00:02.000\n${text}`)[0]?.text === text).toBe(true)
  }
}, 2000)

test.each([
  ['00:01:02,5', 62_500],
  ['1:02.25', 62_250],
  [' 1:02 ', 62_000],
  ['1:2:3', 3_723_000],
  ['1:02.1234', null],
  ['62', null],
])('the time "%s" is %s', (text, ms) => expect(parseCueTime(text)).toBe(ms))

test('the cue that began last is shown, later or earlier as the viewer set it', () => {
  const cue = (startMs: number, endMs: number) => ({ startMs, endMs, text: `${startMs}` })
  const cues = [cue(0, 99_000), cue(10_000, 20_000), cue(12_000, 13_000)]
  const shown = (position: number, offset?: number) => findCue(cues, position, offset)?.text ?? null
  // A cue includes its start but not its end: at 13,000 the third is over. With an offset of 2000,
  // position 11,999 means 9999 and 12,000 means 10,000.
  expect([shown(12_500), shown(13_000), shown(11_999, 2000), shown(12_000, 2000)]).toEqual([
    '12000',
    '10000',
    '0',
    '10000',
  ])
  expect([shown(-1), findCue([], 5)]).toEqual([null, null])
})
