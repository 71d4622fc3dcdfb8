/** Turkish case endings that texts put after an apostrophe: they follow the sound of what is read last. */

const VOWELS = 'aeıioöuü'
const BACK_VOWELS = 'aıou'
const VOICELESS = 'çfhkpsşt'

interface Sound {
  lastVowel: string
  lastLetter: string
}

/** Words without a vowel, such as abbreviations, are read with e. */
function soundOf(word: string): Sound {
  const letters = [...word.trim().toLocaleLowerCase('tr')]
  return { lastVowel: letters.findLast((letter) => VOWELS.includes(letter)) ?? 'e', lastLetter: letters.at(-1) ?? ' ' }
}

const openVowel = ({ lastVowel }: Sound) => (BACK_VOWELS.includes(lastVowel) ? 'a' : 'e')

function closeVowel({ lastVowel }: Sound): string {
  if ('aı'.includes(lastVowel)) return 'ı'
  if ('ou'.includes(lastVowel)) return 'u'
  return 'öü'.includes(lastVowel) ? 'ü' : 'i'
}

const bridge = ({ lastLetter }: Sound, letter: string) => (VOWELS.includes(lastLetter) ? letter : '')

// ── Names ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** With somebody, or at something: Ece'de, Murat'ta. */
export function locativeSuffix(name: string): string {
  const sound = soundOf(name)
  return (VOICELESS.includes(sound.lastLetter) ? 't' : 'd') + openVowel(sound)
}

/** Whom something is done to: Ece'yi, Murat'ı. */
export function accusativeSuffix(name: string): string {
  const sound = soundOf(name)
  return bridge(sound, 'y') + closeVowel(sound)
}

/** Whose something is: Ece'nin, Murat'ın. */
export function genitiveSuffix(name: string): string {
  const sound = soundOf(name)
  return `${bridge(sound, 'n')}${closeVowel(sound)}n`
}

// ── Times written in digits ─────────────────────────────────────────────────────────────────────────────────────────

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
  if (timeCase === 'loc') return locativeSuffix(word)
  if (timeCase === 'abl') return `${locativeSuffix(word)}n`
  const sound = soundOf(word)
  return bridge(sound, 'y') + openVowel(sound)
}

/** The ending that says "at" a clock time such as 14:30. */
export function clockTimeSuffix(clock: string): string {
  const [hours = 0, minutes = 0] = clock.split(':').map((part) => Number.parseInt(part, 10) || 0)
  return timeCaseSuffix(((hours % 24) * 60 + minutes) * 60_000, 'loc')
}
