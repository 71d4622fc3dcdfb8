/**
 * The markup of messages: text in, a tree of plain records out. Every text parses; marks that do not complete stay as
 * they were written. The cost grows with the length of the text, whatever strangers put into it.
 */
import { LIMITS } from './limits'
import type { Snowflake } from './records'

/**
 * The letters must match those in the `TIMESTAMP` pattern: the parser casts what it matched, so
 * the type checker would not notice a difference.
 */
export type TimestampStyle = 't' | 'T' | 'd' | 'D' | 'f' | 'F' | 'R'

/**
 * `visitMarkdown` goes into whatever node has a `children` key, so a new kind that holds nodes
 * under another key would be passed over.
 */
export type MarkdownInline =
  | { type: 'text' | 'inlineCode'; value: string }
  | { type: 'br' | 'everyone' | 'here' }
  | { type: 'strong' | 'em' | 'underline' | 'strike' | 'spoiler'; children: MarkdownInline[] }
  | { type: 'link'; url: string; children: MarkdownInline[] }
  /** `suppressed` when angle brackets ask for no preview. */
  | { type: 'autolink'; url: string; suppressed?: true }
  | { type: 'userMention' | 'roleMention' | 'channelMention'; id: Snowflake }
  | { type: 'customEmoji'; animated: boolean; name: string; id: Snowflake }
  | { type: 'timestamp'; unix: number; style: TimestampStyle }

/**
 * List items hold inline nodes alone, so lists do not nest. A paragraph can have no children when
 * it stands for one blank line.
 */
export type MarkdownBlock =
  | { type: 'paragraph'; children: MarkdownInline[] }
  | { type: 'heading'; level: 1 | 2 | 3; children: MarkdownInline[] }
  | { type: 'codeBlock'; lang: string | null; value: string }
  /** Never holds another quote. */
  | { type: 'blockquote'; children: MarkdownBlock[] }
  | { type: 'list'; ordered: boolean; start: number; items: MarkdownInline[][] }

export interface MentionSummary {
  users: Snowflake[]
  roles: Snowflake[]
  channels: Snowflake[]
  everyone: boolean
  here: boolean
}

/** A person, a role or a channel, with its mark and its identifier. */
export const MENTION_MARKUP = /<(@!?|@&|#)(\d{1,20})>/

// ── Blocks ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const FENCE = '```'
/**
 * It matches an empty rest as well, so a bare fence counts as having a language line, with an
 * empty name that later becomes null. A space between words makes it fail, and the text is then
 * code.
 */
const LANGUAGE_LINE = /^([\w+#.-]{0,32})\s*$/
/**
 * One character after the space is enough, even another space, which trimming then turns into an
 * empty heading. The `s` flag lets the dot match Unicode line separators, at which the source is
 * not split.
 */
const HEADING_LINE = /^(#{1,3}) (.+)$/s
/**
 * The first group is undefined for bullets, which is how the two kinds are told apart. With three
 * digits at most, a line such as `2024. a` remains text.
 */
const LIST_LINE = /^\s{0,3}(?:[-*]|(\d{1,3})\.) (.+)$/s

/**
 * Undefined is accepted so that the loop over quote lines can run past the last line. `>a` without
 * the space is ordinary text.
 */
const isQuoteLine = (line: string | undefined) => line === '>' || !!line?.startsWith('> ')
const isOpenQuoteLine = (line: string) => line === '>>>' || line.startsWith('>>> ')

export function parseMarkdown(source: string): MarkdownBlock[] {
  return parseBlocks(source.replace(/\r\n?/g, '\n').split('\n'), false)
}

/** A quote inside a quote is dropped with its content, so it is not even parsed. */
function parseBlocks(lines: string[], insideQuote: boolean): MarkdownBlock[] {
  const blocks: MarkdownBlock[] = []
  // Lines wait here until another block begins or the text ends. Whoever adds a block must call
  // `flush` first, or the block would come before the text that precedes it.
  let paragraph: string[] = []
  // The number of lines decides, not their content: one blank line between two lists gives an
  // empty paragraph, which keeps the lists apart.
  const flush = () => {
    if (paragraph.length > 0) blocks.push({ type: 'paragraph', children: parseInline(paragraph.join('\n')) })
    paragraph = []
  }
  // Dropping inner quotes here also limits the recursion to one level, however many marks a line
  // begins with.
  const addQuote = (quoted: string[]) => {
    if (!insideQuote) blocks.push({ type: 'blockquote', children: parseBlocks(quoted, true) })
  }

  let index = 0
  // Each pass must move `index` on or return. Fences are tested first and take all lines up to the
  // closing one, so marks inside code are not read as blocks.
  while (index < lines.length) {
    const line = lines[index]!

    if (line.startsWith(FENCE)) {
      const code = oneLineCode(line)
      if (code) {
        flush()
        blocks.push({ type: 'codeBlock', lang: null, value: code })
        index++
        continue
      }
      let closing = index + 1
      // A search that reaches the end without success shows that no later line contains a fence.
      // It can therefore fail once per text, and unclosed fences do not make the cost quadratic.
      while (closing < lines.length && !lines[closing]!.includes(FENCE)) closing++
      if (closing < lines.length) {
        flush()
        const { block, rest } = fencedCode(lines.slice(index, closing + 1))
        blocks.push(block)
        // What follows the closing fence begins a paragraph without being tested for block marks,
        // and the next plain lines join it. Mere spaces are dropped.
        if (rest.trim()) paragraph.push(rest)
        index = closing + 1
        continue
      }
    }

    if (isOpenQuoteLine(line)) {
      flush()
      // The rest of the lines belong to the quote, hence the return. Inside another quote they are
      // discarded together with it.
      addQuote([line.slice(4), ...lines.slice(index + 1)])
      return blocks
    }

    if (isQuoteLine(line)) {
      flush()
      const start = index
      while (isQuoteLine(lines[index])) index++
      // A lone `>` becomes an empty line. From `> > b` the cut leaves `> b`, which the inner parse
      // recognises as a quote and drops.
      addQuote(lines.slice(start, index).map((quoted) => quoted.slice(2)))
      continue
    }

    const heading = HEADING_LINE.exec(line)
    if (heading) {
      flush()
      // The cast holds because the pattern admits one to three number signs followed by a space;
      // `####` does not match.
      const level = heading[1]!.length as 1 | 2 | 3
      blocks.push({ type: 'heading', level, children: parseInline(heading[2]!.trim()) })
      index++
      continue
    }

    let item = LIST_LINE.exec(line)
    if (item) {
      flush()
      const ordered = item[1] !== undefined
      const items: MarkdownInline[][] = []
      const start = ordered ? Number(item[1]) : 1
      // A marker of the other kind ends this list, and the outer loop then starts a new one with
      // it. Past the last line the empty string matches nothing. The first number alone sets
      // `start`: `007.` followed by `2.` begins at 7.
      while (item && (item[1] !== undefined) === ordered) {
        items.push(parseInline(item[2]!))
        index++
        item = LIST_LINE.exec(lines[index] ?? '')
      }
      blocks.push({ type: 'list', ordered, start, items })
      continue
    }

    paragraph.push(line)
    index++
  }
  flush()
  return blocks
}

function oneLineCode(line: string): string | null {
  const trimmed = line.trimEnd()
  // Six characters or fewer leave no room for content between two fences; in a line of five
  // backticks the opening and the closing one would even overlap. On null the caller looks for a
  // closing fence on later lines.
  if (trimmed.length <= 2 * FENCE.length || !trimmed.endsWith(FENCE)) return null
  return trimmed.slice(FENCE.length, -FENCE.length).trim() || null
}

/** The block of the lines from the opening to the closing fence, and what follows on the closing line. */
function fencedCode(lines: string[]): { block: MarkdownBlock; rest: string } {
  const opening = lines[0]!.slice(FENCE.length)
  const language = LANGUAGE_LINE.exec(opening)
  const closing = lines.at(-1)!
  const end = closing.indexOf(FENCE)
  const code = lines.slice(1, -1)
  if (!language) code.unshift(opening)
  // When the closing line begins with its fence nothing is added, so the code gets no empty last
  // line.
  if (end > 0) code.push(closing.slice(0, end))
  return {
    block: { type: 'codeBlock', lang: language?.[1]?.toLowerCase() || null, value: code.join('\n') },
    rest: closing.slice(end + FENCE.length),
  }
}

// ── Inline text ─────────────────────────────────────────────────────────────────────────────────────────────────────

type Mark = '||' | '**' | '__' | '~~' | '*' | '_'

const PAIRED_MARKS = { '||': 'spoiler', '**': 'strong', __: 'underline', '~~': 'strike' } as const
/**
 * A backslash before any other character is kept as written.
 */
const ESCAPABLE = new Set('`\\*_~|>#-[]()<@:')
const LETTER_OR_DIGIT = /[\p{L}\p{N}]/u
/**
 * Bounds how far a bracket looks for the end of its label, so a text full of opening brackets
 * costs a fixed amount for each.
 */
const LABEL_LENGTH = 256
/** An address must be longer than a scheme and one letter. */
const ADDRESS_MIN = 9

// Sticky patterns: each is tried at one position only.
const TEXT_RUN = /[^\\\n`|*_~<[@hH]*/y
const MENTION = new RegExp(MENTION_MARKUP, 'y')
const EMOJI = /<(a?):([a-z0-9_]{2,32}):(\d{1,20})>/y
/**
 * Thirteen digits are still exact as a JavaScript number but can exceed what a `Date` holds, so
 * readers have to check the value.
 */
const TIMESTAMP = /<t:(-?\d{1,13})(?::([tTdDfFR]))?>/y
const BRACKETED_ADDRESS = /<(https?:\/\/[^\s<>]+)>/y
const LINK_ADDRESS = /https?:\/\/[^\s)]+/y
/**
 * A quotation mark ends the host name, since Turkish adds endings after an apostrophe. Curly quotation marks, which
 * phones insert by themselves, occur in no address.
 */
const BARE_ADDRESS = /https?:\/\/[^\s<"'‘’‚‛“”„‟«»…/?#]*(?:[/?#][^\s<‘’‚‛“”„‟«»…]*)?/iy
const EVERYONE = /@(everyone|here)(?![\p{L}\p{N}])/uy

function matchAt(pattern: RegExp, text: string, position: number): RegExpExecArray | null {
  // The patterns are shared and keep `lastIndex` between calls, so it has to be set before each
  // use.
  pattern.lastIndex = position
  return pattern.exec(text)
}

const isWordCharacter = (character: string | undefined) => !!character && LETTER_OR_DIGIT.test(character)
const isSpace = (character: string | undefined) => !!character && character.trim() === ''

function standsAt(text: string, mark: Mark, position: number): boolean {
  if (!text.startsWith(mark, position)) return false
  // A single asterisk beside another one belongs to a double one.
  return mark !== '*' || (text[position - 1] !== '*' && text[position + 1] !== '*')
}

/**
 * For every position, the place of the first closing mark at or after it, or −1. Escaped characters and inline code
 * contain no closing marks. Filled from the end, so that a text with many marks is not slower than any other.
 */
function findClosers(text: string, mark: Mark): Int32Array {
  // The two extra places stay −1. They are read when the last character is a backslash, which
  // looks two places ahead.
  const closers = new Int32Array(text.length + 2).fill(-1)
  let nextBacktick = -1
  for (let position = text.length - 1; position >= 0; position--) {
    const character = text[position]
    let next = position + 1
    if (character === '\\') {
      next = position + 2
    } else if (character === '`') {
      // With a later backtick known, everything up to it is skipped as code. In `**a\`**\`` the
      // backtick at 3 jumps from the marks at 4 to the end, so a search from 2 finds −1.
      if (nextBacktick >= 0) next = nextBacktick + 1
      nextBacktick = position
    } else if (standsAt(text, mark, position)) {
      closers[position] = position
      continue
    }
    closers[position] = closers[next]!
  }
  return closers
}

/** Parses one run of text. `depth` is the number of formatting nodes around it. */
export function parseInline(text: string, depth = 0): MarkdownInline[] {
  const nodes: MarkdownInline[] = []
  const mayNest = depth < LIMITS.markdownMaxNesting
  // Each table is built when its mark is first looked up and then kept. There are six marks at
  // most, so the cost for one run of text stays proportional to its length.
  const closers = new Map<Mark, Int32Array>()
  let position = 0

  // Joins text to a preceding text node, so pieces from escapes and refused marks end up as one.
  const addText = (value: string) => {
    const last = nodes.at(-1)
    if (last?.type === 'text') last.value += value
    else nodes.push({ type: 'text', value })
  }

  const closerOf = (mark: Mark, from: number): number => {
    let known = closers.get(mark)
    if (!known) {
      known = findClosers(text, mark)
      closers.set(mark, known)
    }
    return known[from]!
  }

  const addSpan = (type: 'spoiler' | 'strong' | 'underline' | 'strike' | 'em', mark: Mark, closer: number) => {
    const end = closer + mark.length
    // At the nesting limit the whole span, marks included, becomes text and its inside is not
    // parsed, so a mention in there is not recognised either.
    if (mayNest) nodes.push({ type, children: parseInline(text.slice(position + mark.length, closer), depth + 1) })
    else addText(text.slice(position, end))
    position = end
  }

  const addInlineCode = (): boolean => {
    const delimiter = text[position + 1] === '`' ? '``' : '`'
    const start = position + delimiter.length
    const end = text.indexOf(delimiter, start)
    // Refuses a missing end, which is −1, as well as empty code.
    if (end <= start) return false
    const value = text.slice(start, end)
    nodes.push({ type: 'inlineCode', value: delimiter === '``' ? value.trim() : value })
    position = end + delimiter.length
    return true
  }

  const addPairedMark = (): boolean => {
    const mark = text.slice(position, position + 2)
    if (!Object.hasOwn(PAIRED_MARKS, mark)) return false
    const paired = mark as keyof typeof PAIRED_MARKS
    const closer = closerOf(paired, position + 2)
    // The closer must leave at least one character between the marks, so `****` stays text.
    if (closer <= position + 2) return false
    addSpan(PAIRED_MARKS[paired], paired, closer)
    return true
  }

  const addEmphasis = (mark: '*' | '_'): boolean => {
    const next = text[position + 1]
    if (!next || isSpace(next)) return false
    // Underscores inside words are part of names.
    if (mark === '_' && isWordCharacter(text[position - 1])) return false
    const closer = closerOf(mark, position + 1)
    // The closing mark must touch the emphasised text just as the opening one does, so `*a *` is
    // not emphasis.
    if (closer <= position + 1 || isSpace(text[closer - 1])) return false
    if (mark === '_' && isWordCharacter(text[closer + 1])) return false
    addSpan('em', mark, closer)
    return true
  }

  const add = (match: RegExpExecArray, node: MarkdownInline): true => {
    nodes.push(node)
    position += match[0].length
    return true
  }

  const addBracketed = (): boolean => {
    const mention = matchAt(MENTION, text, position)
    if (mention) {
      const type = mention[1] === '#' ? 'channelMention' : mention[1] === '@&' ? 'roleMention' : 'userMention'
      return add(mention, { type, id: mention[2]! })
    }
    const emoji = matchAt(EMOJI, text, position)
    if (emoji) return add(emoji, { type: 'customEmoji', animated: emoji[1] === 'a', name: emoji[2]!, id: emoji[3]! })
    const time = matchAt(TIMESTAMP, text, position)
    if (time) {
      return add(time, { type: 'timestamp', unix: Number(time[1]), style: (time[2] ?? 'f') as TimestampStyle })
    }
    const address = matchAt(BRACKETED_ADDRESS, text, position)
    return !!address && add(address, { type: 'autolink', url: address[1]!, suppressed: true })
  }

  const addLink = (): boolean => {
    const labelStart = position + 1
    // The two additional characters leave room for `](` after a label of full length. A result
    // below 1 means that there is no end within reach or that the label is empty.
    const labelLength = text.slice(labelStart, labelStart + LABEL_LENGTH + 2).indexOf('](')
    const label = text.slice(labelStart, labelStart + labelLength)
    if (labelLength < 1 || /[\]\n]/.test(label)) return false
    const urlStart = labelStart + labelLength + 2
    const url = matchAt(LINK_ADDRESS, text, urlStart)?.[0]
    // The address has to run right up to the closing parenthesis. Otherwise the bracket becomes
    // text and the parser continues after it, where the address can still be found by itself.
    if (!url || text[urlStart + url.length] !== ')') return false
    nodes.push({
      type: 'link',
      url,
      children: mayNest ? parseInline(label, depth + 1) : [{ type: 'text', value: label }],
    })
    position = urlStart + url.length + 1
    return true
  }

  const addAddress = (): boolean => {
    if (isWordCharacter(text[position - 1])) return false
    const found = matchAt(BARE_ADDRESS, text, position)
    if (!found) return false
    const url = trimAddress(found[0])
    if (url.length < ADDRESS_MIN) return false
    nodes.push({ type: 'autolink', url })
    // Moves by the trimmed length, so the punctuation that was taken off is parsed next as
    // ordinary text.
    position += url.length
    return true
  }

  const addEveryone = (): boolean => {
    if (isWordCharacter(text[position - 1])) return false
    const found = matchAt(EVERYONE, text, position)
    return !!found && add(found, { type: found[1] as 'everyone' | 'here' })
  }

  // True means that `position` has moved on, without which the main loop would not end. False
  // means that neither `position` nor `nodes` was changed, so the character can still be taken as
  // text.
  const addNode = (character: string): boolean => {
    switch (character) {
      case '\\': {
        const escaped = text[position + 1]
        if (!escaped || !ESCAPABLE.has(escaped)) return false
        addText(escaped)
        position += 2
        return true
      }
      case '\n':
        nodes.push({ type: 'br' })
        position++
        return true
      case '`':
        return addInlineCode()
      case '|':
      case '~':
        return addPairedMark()
      case '*':
      case '_':
        // The double mark goes first, and emphasis is tried when it does not complete.
        return addPairedMark() || addEmphasis(character)
      case '<':
        return addBracketed()
      case '[':
        return addLink()
      case 'h':
      case 'H':
        return addAddress()
      case '@':
        return addEveryone()
      default:
        return false
    }
  }

  while (position < text.length) {
    if (addNode(text[position]!)) continue
    // A refused character is taken as text together with everything up to the next character that
    // could begin a node. The pattern also matches nothing at all, so the result is not null.
    const run = matchAt(TEXT_RUN, text, position + 1)![0]
    addText(text[position] + run)
    position += 1 + run.length
  }
  return nodes
}

/** Takes off what belongs to the sentence around an address; a parenthesis stays when it was opened inside. */
function trimAddress(address: string): string {
  let surplus = 0
  for (const character of address) {
    if (character === ')') surplus++
    else if (character === '(') surplus--
  }
  let end = address.length
  for (; end > 0; end--) {
    const last = address[end - 1]!
    if (last === ')' && surplus > 0) surplus--
    else if (!'.,!?:;\'"'.includes(last)) break
  }
  return address.slice(0, end)
}

// ── Readings of a document ──────────────────────────────────────────────────────────────────────────────────────────

/** Calls `visit` for every node of a document in order, each one before the nodes inside it. */
export function visitMarkdown(
  blocks: readonly MarkdownBlock[],
  visit: (node: MarkdownInline | MarkdownBlock) => void,
): void {
  const visitInlines = (nodes: readonly MarkdownInline[]) => {
    for (const node of nodes) {
      visit(node)
      if ('children' in node) visitInlines(node.children)
    }
  }
  for (const block of blocks) {
    visit(block)
    if (block.type === 'blockquote') visitMarkdown(block.children, visit)
    else if (block.type === 'list') block.items.forEach(visitInlines)
    else if (block.type !== 'codeBlock') visitInlines(block.children)
  }
}

/** Whom and what a message mentions, in order of first appearance. Code mentions nobody. */
export function extractMentions(source: string | MarkdownBlock[]): MentionSummary {
  const users = new Set<Snowflake>()
  const roles = new Set<Snowflake>()
  const channels = new Set<Snowflake>()
  let everyone = false
  let here = false
  // Code nodes keep their content as a plain value without children, so mentions written there are
  // not visited as nodes. Passing blocks that are already parsed saves a second parse.
  visitMarkdown(typeof source === 'string' ? parseMarkdown(source) : source, (node) => {
    if (node.type === 'userMention') users.add(node.id)
    else if (node.type === 'roleMention') roles.add(node.id)
    else if (node.type === 'channelMention') channels.add(node.id)
    else if (node.type === 'everyone') everyone = true
    else if (node.type === 'here') here = true
  })
  return { users: [...users], roles: [...roles], channels: [...channels], everyone, here }
}

/** How many people and roles a message mentions; `@everyone` and `@here` together count as one more. */
export function countMentions(source: string): number {
  // Channels are collected as well but do not count.
  const { users, roles, everyone, here } = extractMentions(source)
  return users.length + roles.length + (everyone || here ? 1 : 0)
}

/**
 * Digits and `#` are emoji by Unicode's wider `Emoji` property but not by this one, so a plain
 * number is not drawn large.
 */
const PICTOGRAPH = /\p{Extended_Pictographic}/u
/**
 * Created when the first text node is examined and reused afterwards, so importing the module does
 * not yet need `Intl.Segmenter`.
 */
let graphemes: Intl.Segmenter | undefined

/** Whether a message consists of a few emoji alone, which are then drawn large. */
export function isJumboEmoji(blocks: MarkdownBlock[], max: number = LIMITS.jumboEmojiMax): boolean {
  const [paragraph] = blocks
  if (blocks.length !== 1 || paragraph?.type !== 'paragraph') return false
  let count = 0
  for (const node of paragraph.children) {
    if (node.type === 'customEmoji') {
      if (++count > max) return false
    } else if (node.type === 'text') {
      graphemes ??= new Intl.Segmenter('tr', { granularity: 'grapheme' })
      for (const { segment } of graphemes.segment(node.value)) {
        if (isSpace(segment)) continue
        // Stops at the first segment that is no emoji or at the first one above the limit, so a
        // long ordinary message is not segmented to its end. Custom and Unicode emoji share the
        // same count.
        if (!PICTOGRAPH.test(segment) || ++count > max) return false
      }
    } else {
      return false
    }
  }
  // A message that is empty or holds spaces alone gets this far with a count of 0.
  return count > 0
}
