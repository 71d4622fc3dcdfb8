/*
 * Checks applyFormat with texts that carry their selection as visible marks. The helper turns the
 * marks into positions, runs the formatting and writes the new selection back, so one string
 * comparison covers both the text and the selection.
 */
import { expect, test } from 'vitest'
import { applyFormat, type FormatKind } from './applyFormat'

/** Reads and writes the selection as «…». */
function format(marked: string, kind: FormatKind): string {
  const start = marked.indexOf('«')
  // Less one for the opening mark, which stands before it and is removed too: in "a «hi» b" the
  // marks are at 2 and 5, so the selection is 2 to 4.
  const end = marked.indexOf('»') - 1
  const result = applyFormat(marked.replace(/[«»]/g, ''), start, end, kind)
  return `${result.text.slice(0, result.start)}«${result.text.slice(result.start, result.end)}»${result.text.slice(result.end)}`
}

// Each row holds the test's name, the kind, the text before and the text after.
test.each<[string, FormatKind, string, string]>([
  ['a word becomes bold', 'bold', 'a «hi» b', 'a **«hi»** b'],
  ['and plain again', 'bold', '«**hi**»', '«hi»'],
  ['italic takes away one mark of two', 'italic', '«**hi**»', '«*hi*»'],
  ['nothing selected puts the caret between the marks', 'bold', 'a«»', 'a**«»**'],
  ['some quoted lines are all quoted', 'quote', 'x\n«> a\nb»', 'x\n«> > a\n> b»'],
  ['quoted lines lose one quote', 'quote', 'x\n> > «a\n> b»', 'x\n«> a\nb»'],
  ['a list begins at the start of its line', 'list', '«»ab', '«- »ab'],
  ['a line break at the very start belongs to the block', 'list', '«\nab»', '«- \n- ab»'],
  ['a link waits for its address', 'link', '«kelva»', '[kelva](«https://»)'],
  ['or for its name', 'link', '«»', '[«»](https://)'],
  ['code of several lines is fenced', 'code', '«a\nb»', '```\n«a\nb»\n```'],
  ['code in a line is not', 'code', '«ab»', '`«ab»`'],
])('%s', (_, kind, before, after) => {
  expect(format(before, kind)).toBe(after)
})
