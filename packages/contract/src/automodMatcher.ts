/**
 * Whether a message trips a rule of automatic moderation, and what in it did. The platform decides with this module, and
 * the tester beside the rule editor shows with it what the platform would do.
 */
import { toLowerTr } from '@kelva/shared/folding'
import { parseMarkdown, visitMarkdown } from './markup'
import { AUTOMOD_LIMITS, AUTOMOD_METADATA_DEFAULTS, type AutoModMetadata, type AutoModTrigger } from './moderation'

/** The platform's web site, its application and its short links. */
export const PLATFORM_HOSTS: readonly string[] = ['kelva.example', 'app.kelva.example', 'kelva.gg']
/** Where invite links lead. A deployment adds the hosts of other chat services. */
export const INVITE_HOSTS = PLATFORM_HOSTS

const REGEX_MATCH_LENGTH = 100

// ── Folding ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Format characters and fillers: they take no room and would split a word unseen. */
const INVISIBLE = /[\p{Cf}\u115f\u1160\u17b4\u17b5\u3164\uffa0]/gu
const COMBINING_MARKS = /\p{M}/gu

const seenText = (text: string) => text.normalize('NFKC').replace(INVISIBLE, '')
const collapseSpace = (text: string) => text.replace(/\s+/g, ' ').trim()

/** The form in which keywords are compared: however a word is written or disguised, it folds to the same letters. */
export function foldText(text: string): string {
  return toLowerTr(seenText(text)).replaceAll('ı', 'i').normalize('NFD').replace(COMBINING_MARKS, '').normalize('NFC')
}

/** Messages with the same fingerprint count as repetitions of each other. */
export const spamFingerprint = (text: string): string => collapseSpace(foldText(text))

// ── Keywords ────────────────────────────────────────────────────────────────────────────────────────────────────────

const WORD = '[\\p{L}\\p{N}_]'
const WORD_BEFORE = new RegExp(`(?<=(${WORD}*))`, 'uy')
const WORD_AFTER = new RegExp(`${WORD}*`, 'uy')
const SPECIAL_CHARACTERS = /[\\^$.*+?()[\]{}|/]/g

export interface KeywordMatcher {
  /** Takes a folded text and gives what was found in it. */
  match: (foldedText: string) => string | null
}

/** Keywords with wildcards at the same ends. */
interface KeywordKind {
  expression: RegExp
  /** The place of each keyword in the list. */
  ranks: Map<string, number>
}

function keywordKinds(keywords: readonly string[]): KeywordKind[] {
  const kinds = new Map<string, Map<string, number>>()
  for (const [rank, keyword] of keywords.entries()) {
    const written = keyword.trim()
    const literal = spamFingerprint(written.replace(/^\*+|\*+$/g, ''))
    if (!literal) continue
    const before = written.startsWith('*') ? '' : `(?<!${WORD})`
    const after = written.endsWith('*') ? '' : `(?!${WORD})`
    // The word boundaries are written once around all keywords: repeated for each of a thousand, they cost a second.
    const frame = `${before}(?:…)${after}`
    const ranks = kinds.get(frame) ?? new Map<string, number>()
    if (!ranks.has(literal)) ranks.set(literal, rank)
    kinds.set(frame, ranks)
  }
  return [...kinds].map(([frame, ranks]) => {
    const literals = [...ranks.keys()].map((literal) => literal.replace(SPECIAL_CHARACTERS, '\\$&'))
    return {
      expression: new RegExp(
        frame.replace('…', () => literals.join('|')),
        'gu',
      ),
      ranks,
    }
  })
}

/** Makes a list of keywords ready for many texts. What the allow list names is passed over, also as a part of a word. */
export function buildKeywordMatcher(keywords: readonly string[], allowList: readonly string[] = []): KeywordMatcher {
  const kinds = keywordKinds(keywords)
  const allowed = new Set(allowList.map(spamFingerprint).filter(Boolean))

  const isAllowed = (text: string, start: number, end: number) => {
    if (allowed.size === 0) return false
    if (allowed.has(text.slice(start, end))) return true
    WORD_BEFORE.lastIndex = start
    WORD_AFTER.lastIndex = end
    return allowed.has(WORD_BEFORE.exec(text)![1] + text.slice(start, end) + WORD_AFTER.exec(text)![0])
  }

  return {
    match(foldedText) {
      const text = collapseSpace(foldedText)
      /** The next place of each kind; null when there is none. */
      const next: (RegExpExecArray | null | undefined)[] = kinds.map(() => undefined)
      for (let position = 0; ; ) {
        let first: { start: number; found: string; rank: number } | null = null
        for (const [index, { expression, ranks }] of kinds.entries()) {
          const known = next[index]
          if (known === undefined || (known && known.index < position)) {
            expression.lastIndex = position
            next[index] = expression.exec(text)
          }
          const hit = next[index]
          if (!hit) continue
          const rank = ranks.get(hit[0])!
          if (!first || hit.index < first.start || (hit.index === first.start && rank < first.rank)) {
            first = { start: hit.index, found: hit[0], rank }
          }
        }
        if (!first) return null
        position = first.start + first.found.length
        if (!isAllowed(text, first.start, position)) return first.found
      }
    },
  }
}

// ── Regular expressions ─────────────────────────────────────────────────────────────────────────────────────────────

export type RegexProblem = 'TOO_LONG' | 'INVALID' | 'UNSUPPORTED' | 'UNSAFE'

/** The possible problems of an expression, and their kinds. */
export const REGEX_PROBLEMS = {
  too_long: 'TOO_LONG',
  invalid: 'INVALID',
  unbalanced: 'INVALID',
  backreference: 'UNSUPPORTED',
  lookaround: 'UNSUPPORTED',
  repeat_too_large: 'UNSAFE',
  nested_quantifier: 'UNSAFE',
  quantified_alternation: 'UNSAFE',
} as const satisfies Record<string, RegexProblem>

export type RegexCode = keyof typeof REGEX_PROBLEMS
export const REGEX_CODES = Object.keys(REGEX_PROBLEMS) as RegexCode[]

export type RegexCheck = { ok: true } | { ok: false; problem: RegexProblem; code: RegexCode }

const BACKREFERENCE = /\\(?:[1-9]|k<)/
const LOOKAROUND = /\(\?<?[=!]/
const BOUND = /\{(\d+)(,?)(\d*)\}/g
const BOUND_HERE = /\{\d+(?:,\d*)?\}/y

function isBoundAt(pattern: string, position: number): boolean {
  BOUND_HERE.lastIndex = position
  return BOUND_HERE.test(pattern)
}

function hasLargeRepeat(pattern: string): boolean {
  for (const [, min, comma, max] of pattern.matchAll(BOUND)) {
    const upper = comma ? Number(max || Number.POSITIVE_INFINITY) : Number(min)
    if (upper > AUTOMOD_LIMITS.regexMaxRepeat) return true
  }
  return false
}

/** Looks for groups that can divide one text among their repetitions in many ways. */
function groupProblem(pattern: string): RegexCode | null {
  const groups: { repeats: boolean; alternates: boolean }[] = []
  let isInClass = false
  for (let position = 0; position < pattern.length; position++) {
    const character = pattern[position]!
    const group = groups.at(-1)
    if (character === '\\') position++
    else if (isInClass) isInClass = character !== ']'
    else if (character === '[') isInClass = true
    else if (character === '(') groups.push({ repeats: false, alternates: false })
    else if (character === '|' && group) group.alternates = true
    else if (character === ')') {
      if (!group) return 'unbalanced'
      groups.pop()
      const after = pattern[position + 1]
      const isRepeated = (!!after && '*+?'.includes(after)) || isBoundAt(pattern, position + 1)
      if (isRepeated && group.repeats) return 'nested_quantifier'
      if (isRepeated && group.alternates) return 'quantified_alternation'
      const outer = groups.at(-1)
      if (outer && (group.repeats || isRepeated)) outer.repeats = true
    } else if (group && ('*+'.includes(character) || isBoundAt(pattern, position))) group.repeats = true
  }
  return null
}

function regexProblem(pattern: string): RegexCode | null {
  if (!pattern || pattern.length > AUTOMOD_LIMITS.regexLength) return 'too_long'
  try {
    new RegExp(pattern, 'iu')
  } catch {
    return 'invalid'
  }
  if (BACKREFERENCE.test(pattern)) return 'backreference'
  if (LOOKAROUND.test(pattern)) return 'lookaround'
  return hasLargeRepeat(pattern) ? 'repeat_too_large' : groupProblem(pattern)
}

/**
 * Whether a community may use an expression. Some accepted ones are slow nevertheless, such as `a*a*a*a*b`: code that
 * runs them on other people's texts needs a time limit.
 */
export function checkRegexSafety(pattern: string): RegexCheck {
  const code = regexProblem(pattern)
  return code ? { ok: false, problem: REGEX_PROBLEMS[code], code } : { ok: true }
}

/** The expressions that may be used, ready for `evaluateAutoModTrigger`. */
export const compileRegexes = (patterns: readonly string[]): RegExp[] =>
  patterns.filter((pattern) => checkRegexSafety(pattern).ok).map((pattern) => new RegExp(pattern, 'giu'))

/** Skips the empty text, which an expression such as `a*` finds first. */
function firstMatch(expression: RegExp, text: string): string | null {
  for (const [found] of text.matchAll(expression)) if (found) return found
  return null
}

// ── Links ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** What reads as an address although chat makes no link of it: one without a scheme, or in code. */
const WRITTEN_ADDRESS =
  /\bhttps?:\/\/[^\s<>()"'‘’“”]+|\b(?:www\.)?(?:[a-z0-9-]{1,63}\.){1,126}[a-z]{2,24}\/[^\s<>()"'‘’“”]*/gi
const SCHEME = /^https?:\/\//i
/** Its host may also be a computer on which the platform is being tried out. */
const INVITE =
  /([a-z0-9.-]{1,253}\.[a-z]{2,24}|localhost|\d{1,3}(?:\.\d{1,3}){3})(?::\d+)?\/(invite\/|(?!invite\/))([a-z0-9-]{2,32})(?![a-z0-9-])/gi

/**
 * The hosts of a text's links, as often as they occur: those on which people can click, and those that they can read.
 * Links to `ownHosts` are passed over, but not those to their sub-domains or other ports.
 */
export function extractLinkHosts(text: string, ownHosts: readonly string[] = []): string[] {
  // Returns early for nearly all messages.
  if (!text.includes('/') && !seenText(text).includes('/')) return []
  const hosts: string[] = []
  const add = (address: string) => {
    if (!URL.canParse(address)) return
    const { hostname, port, username, password } = new URL(address)
    // The parser takes a full stop after an address as part of the host, and browsers ignore it.
    const host = hostname.replace(/[^a-z0-9\]]+$/, '').replace(/^www\./, '')
    const place = port ? `${host}:${port}` : host
    // A name before the host reads as if the link led there.
    const isOwn = !username && !password && ownHosts.some((own) => own.replace(/^www\./, '') === place)
    if (!isOwn) hosts.push(host)
  }
  visitMarkdown(parseMarkdown(text), (node) => {
    if ('url' in node) add(node.url)
    else if ('value' in node) {
      for (const [address] of seenText(node.value).matchAll(WRITTEN_ADDRESS)) {
        add(SCHEME.test(address) ? address : `https://${address}`)
      }
    }
  })
  return hosts
}

/** Whether a host is the domain or one of its subdomains. */
export function hostMatches(host: string, domain: string): boolean {
  const bare = domain
    .toLowerCase()
    .replace(/^\*\./, '')
    .replace(/^www\./, '')
  return host === bare || host.endsWith(`.${bare}`)
}

/** The codes of a text's invite links, as written. On short hosts the code directly follows the host name. */
export function extractInviteCodes(text: string, { inviteHosts = INVITE_HOSTS }: AutoModOptions = {}): string[] {
  return [...seenText(text).matchAll(INVITE)].flatMap(([, written = '', isMarked, code = '']) => {
    const host = written.toLowerCase()
    const isKnown = inviteHosts.some((known) => hostMatches(host, known))
    return isKnown && (isMarked || host.endsWith('.gg')) ? [code] : []
  })
}

// ── Rules ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface MessageCandidate {
  content: string
  /** Distinct people and roles; a mention of everybody counts as one more. */
  mentionCount?: number
}

export interface AutoModOptions {
  /** Made from the metadata's lists beforehand. */
  keywordMatcher?: KeywordMatcher
  /** From `compileRegexes`. */
  regexes?: readonly RegExp[]
  inviteHosts?: readonly string[]
  /** Where the platform itself is, with a port if that is a special one. Rules that allow only listed links allow these. */
  ownHosts?: readonly string[]
  /** The community's own codes, which may be shared. */
  ownInviteCodes?: readonly string[]
}

export interface AutoModMatch {
  matched: string
}

/** The parts of a rule that take time to prepare, for callers that check many messages. */
export function prepareTrigger(trigger: AutoModTrigger, metadata: Partial<AutoModMetadata>): AutoModOptions {
  if (trigger !== 'KEYWORD') return {}
  const { keywords, allowList, regexes } = { ...AUTOMOD_METADATA_DEFAULTS, ...metadata }
  return { keywordMatcher: buildKeywordMatcher(keywords, allowList), regexes: compileRegexes(regexes) }
}

/** The text that trips a trigger, or null. Repetitions need a member's other messages, so they are not found here. */
export function evaluateAutoModTrigger(
  trigger: AutoModTrigger,
  metadata: Partial<AutoModMetadata>,
  message: MessageCandidate,
  options: AutoModOptions = {},
): AutoModMatch | null {
  const matched = findMatch(trigger, { ...AUTOMOD_METADATA_DEFAULTS, ...metadata }, message, options)
  return matched === null ? null : { matched }
}

function findMatch(
  trigger: AutoModTrigger,
  metadata: AutoModMetadata,
  { content, mentionCount = 0 }: MessageCandidate,
  options: AutoModOptions,
): string | null {
  switch (trigger) {
    case 'KEYWORD': {
      const folded = foldText(content)
      const matcher = options.keywordMatcher ?? buildKeywordMatcher(metadata.keywords, metadata.allowList)
      const keyword = matcher.match(folded)
      if (keyword !== null) return keyword
      for (const expression of options.regexes ?? compileRegexes(metadata.regexes)) {
        const found = firstMatch(expression, folded) ?? firstMatch(expression, content)
        if (found) return found.slice(0, REGEX_MATCH_LENGTH)
      }
      return null
    }
    case 'MENTION_SPAM':
      return mentionCount > metadata.mentionLimit ? String(mentionCount) : null
    case 'LINK': {
      const isListed = (host: string) => metadata.domains.some((domain) => hostMatches(host, domain))
      const isDenied = metadata.linkMode === 'deny'
      return (
        extractLinkHosts(content, isDenied ? [] : options.ownHosts).find((host) => isListed(host) === isDenied) ?? null
      )
    }
    case 'INVITE_LINK':
      return extractInviteCodes(content, options).find((code) => !options.ownInviteCodes?.includes(code)) ?? null
    default:
      return null
  }
}
