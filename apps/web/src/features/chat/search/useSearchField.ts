/*
 * Keeps the search field's text, caret, highlighted row and closed suggestions in step. The text
 * lives in the shared search store and the rest is local; the token is derived from text and
 * caret, and the suggestions from the token. Typing goes through `change`, while edits made by
 * code go through `rewrite`, which also has to move the real caret once the input shows the new
 * text.
 */
import type { Snowflake } from '@kelva/contract/records'
import { handleAutocompleteKeys, isComposing } from '@kelva/ui'
import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useSearchStore } from '../../../core/frame/shellStores'
import {
  appendFilterKey,
  type EditedText,
  findFilterAtCaret,
  insertFilterValue,
  removeSearchChip,
  type SearchChip,
  tokenId,
} from './searchFilters'
import type { SearchKeyword } from './searchQuery'
import { FILTER_WORDS, type SearchSuggestion } from './searchSuggestions'
import { useFilterSuggestions } from './useFilterSuggestions'

export type SearchField = ReturnType<typeof useSearchField>

/** The search line with its caret, its suggestions, and every way of changing it. */
export function useSearchField(communityId: Snowflake | null) {
  const query = useSearchStore((state) => state.query)
  const setQuery = useSearchStore((state) => state.setQuery)
  const input = useRef<HTMLInputElement>(null)
  const [caret, setCaret] = useState(query.length)
  const [activeIndex, setActiveIndex] = useState(0)
  const [dismissed, setDismissed] = useState<string | null>(null)
  /** Where the caret goes once the field shows a rewritten line. */
  const nextCaret = useRef<number | null>(null)

  const token = useMemo(() => findFilterAtCaret(query, caret), [query, caret])
  const suggestions = useFilterSuggestions(query, token, dismissed, communityId)
  // The list can shrink under the highlight: index 5 with three rows left becomes 2. An empty list
  // gives -1.
  const active = Math.min(activeIndex, suggestions.length - 1)

  // Emptying `nextCaret` makes each request count once. Otherwise the field would grab the focus
  // again after every render.
  function placeCaret() {
    if (nextCaret.current === null || !input.current) return
    input.current.focus()
    input.current.setSelectionRange(nextCaret.current, nextCaret.current)
    nextCaret.current = null
  }
  // It has no dependency list, so it runs after each commit and before the browser paints, and the
  // caret is not seen jumping.
  useLayoutEffect(placeCaret)

  function change(text: string, at: number) {
    setQuery(text)
    setCaret(at)
    setActiveIndex(0)
    // Any edit opens suggestions that had been closed.
    setDismissed(null)
  }
  function rewrite({ text, caret: at }: EditedText) {
    // Set before the text changes, so that the layout effect of the resulting render finds it.
    nextCaret.current = at
    change(text, at)
    // If the input already shows this text, as when an empty field is cleared, there may be no
    // render to run the effect, so the caret is placed at once.
    if (input.current?.value === text) placeCaret()
  }
  const dismiss = () => setDismissed(token ? tokenId(token) : FILTER_WORDS)
  const appendFilter = (key: SearchKeyword) => rewrite(appendFilterKey(query, key))
  function pick({ value }: SearchSuggestion) {
    // Without a token the rows are the filter words, so the picked value is a keyword.
    if (token) rewrite(insertFilterValue(query, token, value))
    else appendFilter(value as SearchKeyword)
  }

  return {
    query,
    input,
    token,
    suggestions,
    active,
    setActive: setActiveIndex,
    dismiss,
    pick,
    appendFilter,
    clear: () => rewrite({ text: '', caret: 0 }),
    removeChip(chip: SearchChip) {
      const text = removeSearchChip(query, chip)
      rewrite({ text, caret: text.length })
    },
    onChange: ({ value, selectionStart }: HTMLInputElement) => change(value, selectionStart ?? value.length),
    // Moving the caret leaves the highlight and the closed suggestions as they are, unlike an
    // edit.
    onSelect: ({ value, selectionStart }: HTMLInputElement) => setCaret(selectionStart ?? value.length),
    /** The suggestions cover the filters and results, so they close when the field loses the focus. */
    onBlur: () => token && dismiss(),
    onKeyDown(event: KeyboardEvent) {
      const isTaken = handleAutocompleteKeys(event, {
        count: suggestions.length,
        activeIndex: active,
        setActiveIndex,
        onPick: () => pick(suggestions[active]!),
      })
      // Enter pressed while composing text confirms the composition, so it is left to the browser.
      // Any other Enter that the suggestions did not use closes them.
      if (isTaken || event.key !== 'Enter' || isComposing(event)) return
      event.preventDefault()
      dismiss()
    },
  }
}
