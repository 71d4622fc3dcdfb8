/**
 * Colours code with one pass over its characters: comments, strings, numbers, keywords, function calls and tag names.
 * It is no parser, and what it does not know stays plain. Loaded when the first code block comes into view.
 */

/** Comment, string, keyword, number or function name; null for plain text. */
export type CodeTokenKind = 'c' | 's' | 'k' | 'n' | 'f' | null

export interface CodeToken {
  t: CodeTokenKind
  v: string
}

export type CodeFamily = 'c' | 'py' | 'sh' | 'sql' | 'css' | 'markup' | 'json' | 'yaml' | 'rb' | 'lua'

/** Longer code stays plain: colouring it would hold up the page. */
const MAX_LENGTH = 20_000
/** How far a number, a tag and a word are looked for. */
const SHORT_WINDOW = 64
/**
 * A longer word is taken in pieces of at most this length.
 */
const WORD_WINDOW = 128

const FAMILY_NAMES: Record<CodeFamily, string> = {
  c: 'js jsx ts tsx javascript typescript mjs cjs java kotlin kt c h cpp c++ cc cs csharp c# go rust rs swift php dart scala',
  py: 'py python',
  sh: 'sh bash zsh shell ps1 powershell console',
  sql: 'sql psql postgres mysql',
  css: 'css scss less',
  markup: 'html xml svg vue svelte',
  json: 'json jsonc',
  yaml: 'yaml yml toml ini',
  rb: 'rb ruby',
  lua: 'lua',
}

/**
 * Turns the table around, so that each name leads to its family: "tsx" gives `c`. A Map has no
 * inherited keys that a language name could hit by accident.
 */
const FAMILIES = new Map(
  Object.entries(FAMILY_NAMES).flatMap(([family, names]) =>
    names.split(' ').map((name) => [name, family as CodeFamily] as const),
  ),
)

const LINE_COMMENTS: Partial<Record<CodeFamily, string>> = {
  c: '//',
  py: '#',
  sh: '#',
  yaml: '#',
  rb: '#',
  sql: '--',
  lua: '--',
}

const BLOCK_COMMENTS: Partial<Record<CodeFamily, readonly [string, string]>> = {
  c: ['/*', '*/'],
  css: ['/*', '*/'],
  markup: ['<!--', '-->'],
}

/**
 * Words are compared exactly as written, so Python's `None` needs its capital. Only SQL is put
 * into lower case before the lookup, which is why its list must stay in lower case.
 */
const KEYWORDS: Record<CodeFamily, ReadonlySet<string>> = {
  c: words(
    `abstract as async await break case catch class const continue debugger declare default delete do else enum export
    extends false finally for from function get if implements import in instanceof interface let new null of package
    private protected public readonly return satisfies set static super switch this throw true try type typeof undefined
    var void while with yield`,
    `auto bool char constexpr double explicit extern final float fn friend func go goto impl inline int long loop match
    mod move mut namespace nil operator override pub self short signed sizeof struct template trait typedef typename
    union unsafe unsigned use using virtual volatile where chan defer select range map string byte rune val fun when
    object data sealed internal suspend lateinit`,
  ),
  py: words(`and as assert async await break class continue def del elif else except False finally for from global if
    import in is lambda None nonlocal not or pass raise return True try while with yield match case self print`),
  sh: words(`if then else elif fi for while until do done case esac function in return local export echo exit set unset
    source alias cd sudo`),
  sql: words(`select from where insert into values update set delete create table index view drop alter add column
    primary key foreign references join left right inner outer on group by order having limit offset as and or not null
    is in exists distinct union all case when then else end returning with begin commit rollback`),
  css: words('important media import from to and not only supports keyframes'),
  markup: new Set(),
  json: words('true false null'),
  yaml: words('true false null yes no on off'),
  rb: words(`def end if elsif else unless while until for in do return class module self nil true false yield begin
    rescue ensure require puts attr_accessor`),
  lua: words(`and break do else elseif end false for function goto if in local nil not or repeat return then true until
    while`),
}

/**
 * Takes the bracket with the name, `</div` of `</div>`; the closing `>` stays plain.
 */
const TAG = /^<\/?\p{L}[\p{L}\p{N}_:-]*/u
/**
 * The hex form has to come first: otherwise `0xFF_0` would match as `0` with the letters `xFF` and
 * lose its `_0`. The letters at the end take in units and suffixes, as in `10px`.
 */
const NUMBER = /^(?:0x[\da-f_]+|[\d_]+(?:\.\d+)?(?:e[+-]?\d+)?)\p{L}*/iu
const WORD = /^[\p{L}_$@][\p{L}\p{N}_$-]*/u
const WORD_CHARACTER = /[\p{L}\p{N}_$]/u

/** The family of a language name, or null for one that is not coloured. */
export function familyOf(language: string): CodeFamily | null {
  return FAMILIES.get(language.toLowerCase()) ?? null
}

export function canHighlight(language: string): boolean {
  return familyOf(language) !== null
}

/** Cuts code into tokens whose texts, put together, are the code again. */
export function tokenize(code: string, language: string): CodeToken[] {
  const family = familyOf(language)
  // The limit itself is still coloured. Empty code gives no token at all instead of an empty one.
  if (!family || code.length > MAX_LENGTH) return code ? [{ t: null, v: code }] : []

  const tokens: CodeToken[] = []
  let at = 0
  // Cuts from `at` to `end`, moves `at` there and joins the text to the previous token if the kind
  // is the same. So plain characters, taken one by one, become a single token, and the two halves
  // of an emoji come together again. Each `end` must lie beyond `at`, or the loop below would not
  // finish.
  const take = (kind: CodeTokenKind, end: number) => {
    const text = code.slice(at, end)
    at = end
    const last = tokens.at(-1)
    if (last?.t === kind) last.v += text
    else if (text) tokens.push({ t: kind, v: text })
  }

  // The order of the checks matters. Comments come first, so the apostrophe in `// it's` opens no
  // string; a string is taken whole, so a `//` inside it is never seen as a comment.
  while (at < code.length) {
    const character = code.charAt(at)
    const comment = commentEnd(code, at, family)
    // An end is at least one character beyond the start, so it is never 0 and the truth test is
    // enough.
    if (comment) take('c', comment)
    else if (character === '"' || character === "'" || (character === '`' && family === 'c')) {
      take('s', stringEnd(code, at, family))
    } else {
      const tag = family === 'markup' && character === '<' && TAG.exec(code.slice(at, at + SHORT_WINDOW))
      // A digit right behind a word character continues something that was cut off, such as a
      // number longer than the window, and stays plain.
      const number =
        !tag && isDigit(character) && !isWordCharacter(code, at - 1) && NUMBER.exec(code.slice(at, at + SHORT_WINDOW))
      const word = !tag && !number && wordAt(code, at, family)
      if (tag) take('k', at + tag[0].length)
      else if (number) take('n', at + number[0].length)
      else if (word) take(wordKind(code, at + word.length, word, family), at + word.length)
      else take(null, at + 1)
    }
  }
  return tokens
}

function words(...lists: string[]): ReadonlySet<string> {
  // Splits at any white space, so the lists above may run over several indented lines. A list must
  // not begin or end with a space, which could add an empty word.
  return new Set(lists.join(' ').split(/\s+/))
}

function isDigit(character: string): boolean {
  return character >= '0' && character <= '9'
}

function isWordCharacter(code: string, at: number): boolean {
  return at >= 0 && WORD_CHARACTER.test(code.charAt(at))
}

/** Where the comment that starts here ends, or null when none does. */
function commentEnd(code: string, at: number, family: CodeFamily): number | null {
  const block = BLOCK_COMMENTS[family]
  if (block && code.startsWith(block[0], at)) {
    const close = code.indexOf(block[1], at + block[0].length)
    return close < 0 ? code.length : close + block[1].length
  }
  const line = LINE_COMMENTS[family]
  // In a shell, "$#" is the number of arguments.
  if (!line || !code.startsWith(line, at) || (family === 'sh' && code.charAt(at - 1) === '$')) return null
  // The line break itself stays outside the comment.
  const end = code.indexOf('\n', at)
  return end < 0 ? code.length : end
}

/**
 * Gives the position behind the closing mark. Python's triple quotes need no case of their own:
 * `"""doc"""` is read as `""`, `"doc"` and `""`, which `take` joins into one token.
 */
function stringEnd(code: string, start: number, family: CodeFamily): number {
  const mark = code.charAt(start)
  const severalLines = mark === '`' || family === 'py'
  for (let at = start + 1; at < code.length; at++) {
    const character = code.charAt(at)
    // Skips the character behind the backslash, be it a quote or a line break. A backslash at the
    // very end moves past the code, and the loop ends.
    if (character === '\\') at++
    else if (character === mark || (character === '\n' && !severalLines)) return at + 1
  }
  return code.length
}

function wordAt(code: string, at: number, family: CodeFamily): string | undefined {
  const found = WORD.exec(code.slice(at, at + WORD_WINDOW))?.[0]
  // Elsewhere a hyphen is a minus: `a-b(` is found as `a-b` and cut to `a`, so the hyphen becomes
  // plain and `b` is seen as a call on a later turn.
  return family === 'css' || family === 'markup' ? found : found?.split('-', 1)[0]
}

function wordKind(code: string, end: number, word: string, family: CodeFamily): CodeTokenKind {
  // Keywords go before calls, so the `if` of `if (x)` is no function name.
  if (KEYWORDS[family].has(family === 'sql' ? word.toLowerCase() : word)) return 'k'
  return family !== 'json' && /^\s*\(/.test(code.slice(end, end + SHORT_WINDOW)) ? 'f' : null
}
