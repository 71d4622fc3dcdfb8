/** Turkish case endings of times written in digits: they follow the sound of the number that is read last. */

export type TimeCase = 'dat' | 'loc' | 'abl'

const DIGITS = ['', 'bir', 'iki', 'üç', 'dört', 'beş', 'altı', 'yedi', 'sekiz', 'dokuz']
const TENS = ['sıfır', 'on', 'yirmi', 'otuz', 'kırk', 'elli']

function spokenNumberWord(ms: number): string {
  const total = Math.max(0, Math.floor(ms / 1000))
  const hours = Math.floor(total / 3600)
  const last = total % 60 || Math.floor((total % 3600) / 60) || hours % 60
  return last % 10 === 0 ? TENS[last / 10]! : DIGITS[last % 10]!
}

/** The ending of a playback position: to it (`dat`), at it (`loc`) or from it (`abl`). */
export function timeCaseSuffix(ms: number, timeCase: TimeCase): string {
  const word = spokenNumberWord(ms)
  const lastVowel = /[aeıioöuü](?=[^aeıioöuü]*$)/.exec(word)?.[0] ?? 'e'
  const vowel = 'aıou'.includes(lastVowel) ? 'a' : 'e'
  if (timeCase === 'dat') return (/[aeıioöuü]$/.test(word) ? 'y' : '') + vowel
  const at = (/[çfhkpsşt]$/.test(word) ? 't' : 'd') + vowel
  return timeCase === 'loc' ? at : `${at}n`
}

/** The ending that says "at" a clock time such as 14:30. */
export function clockTimeSuffix(clock: string): string {
  const [hours = 0, minutes = 0] = clock.split(':').map((part) => Number.parseInt(part, 10) || 0)
  return timeCaseSuffix(((hours % 24) * 60 + minutes) * 60_000, 'loc')
}
