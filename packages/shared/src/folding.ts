/** Text folding with Turkish rules, for search, filters and names. User names and addresses take `toCode`. */

const FOLDED_LETTERS: ReadonlyMap<string, string> = new Map([
  ['ç', 'c'],
  ['ğ', 'g'],
  ['ı', 'i'],
  ['ö', 'o'],
  ['ş', 's'],
  ['ü', 'u'],
  ['â', 'a'],
  ['î', 'i'],
  ['û', 'u'],
])
const DOTTED_CAPITAL = /İ|I\u0307/g
const DOTLESS_CAPITAL = /I/g
const FOLDED_LETTER = /[çğıöşüâîû]/g
const COMBINING_MARKS = /[\u0300-\u036f]/g
/** ASCII without capitals, which every folding leaves as it is. */
const FOLDED_ALREADY = /^[ -@[-~]*$/
const WORD_BOUNDARY = /[\s\-_./#@:>*]/

/** Lower case by Turkish rules: İ becomes i, I becomes ı. */
export function toLowerTr(text: string): string {
  // The same as `toLocaleLowerCase('tr')`, which is too slow for searching fifty thousand names.
  return text.replace(DOTTED_CAPITAL, 'i').replace(DOTLESS_CAPITAL, 'ı').toLowerCase()
}

/**
 * Lower case in any language, as user names, addresses and codes are stored: I becomes i, which Turkish rules would make
 * ı, and so does İ, which plain rules would leave with a second dot.
 */
export function toCode(text: string): string {
  return text.toLowerCase().replaceAll('i\u0307', 'i')
}

/** The loosest form of a text, for search boxes. Its length may differ from the text's. */
export function foldForSearch(text: string): string {
  if (FOLDED_ALREADY.test(text)) return text
  return toLowerTr(text)
    .replace(FOLDED_LETTER, (letter) => FOLDED_LETTERS.get(letter)!)
    .normalize('NFD')
    .replace(COMBINING_MARKS, '')
}

/** Whether a word begins at this position of the text. */
export function isWordStart(text: string, index: number): boolean {
  return index === 0 || WORD_BOUNDARY.test(text.charAt(index - 1))
}

const foldedUnits = new Map<number, string>()

function foldUnit(unit: number): string {
  const lower = toLowerTr(String.fromCharCode(unit)).charAt(0)
  return FOLDED_LETTERS.get(lower) ?? lower.normalize('NFD').charAt(0)
}

/** Folds letter by letter and keeps the length, so that positions in the result are positions in the text. */
export function foldForMatch(text: string): string {
  let folded = ''
  for (let index = 0; index < text.length; index++) {
    const unit = text.charCodeAt(index)
    if (unit < 128) {
      // A capital I in ASCII text is an i here, never the dotless ı.
      folded += unit >= 65 && unit <= 90 ? String.fromCharCode(unit + 32) : text.charAt(index)
    } else if (unit >= 0xd800 && unit <= 0xdfff) {
      folded += text.charAt(index)
    } else {
      let known = foldedUnits.get(unit)
      if (known === undefined) {
        known = foldUnit(unit)
        foldedUnits.set(unit, known)
      }
      folded += known
    }
  }
  return folded
}
