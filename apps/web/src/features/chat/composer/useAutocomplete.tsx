/*
 * Turns the text before the caret into a list of suggestions and puts the chosen one back into the
 * draft, while the text area keeps the focus. Text and caret come from the draft,
 * findAutocompleteTrigger finds what is being typed there, and useSuggestions supplies the items.
 * The caller has to put inputProps on the text area, because they report caret and focus and no
 * list opens without them. Keys go to handleKey, which returns false while the list is closed, so
 * that they keep their usual meaning in the box.
 */
import { Autocomplete, autocompleteOptionId, type ComposerProps, handleAutocompleteKeys } from '@kelva/ui'
import { type KeyboardEvent, type ReactNode, useMemo, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { findAutocompleteTrigger, insertCompletion } from './autocompleteTrigger'
import type { Suggestion } from './suggestions'
import type { useDraft } from './useDraft'
import { type SuggestionSources, useSuggestions } from './useSuggestions'

const LIST_ID = 'chat-autocomplete'
const VARIANTS = { '/': 'command', '#': 'channel', ':': 'emoji', '@': 'people' } as const
const LABELS = { '/': 'commands', '#': 'channels', ':': 'emoji', '@': 'people' } as const

interface AutocompleteResult {
  /** Null while there is nothing to suggest. */
  list: ReactNode
  /** Whether the list took the key. */
  handleKey: (event: KeyboardEvent) => boolean
  inputProps: ComposerProps['inputProps']
}

/** The suggestions above the message box, and how they are chosen from the text area. */
export function useAutocomplete(
  draft: ReturnType<typeof useDraft>,
  locked: boolean,
  sources: SuggestionSources,
): AutocompleteResult {
  const { t } = useI18nNamespace('chat')
  const { text, caret } = draft
  // The index counts only for the text it was set for. Any edit brings the highlight back to the
  // first item without an effect having to reset it.
  const [highlight, setHighlight] = useState({ text: '', index: 0 })
  /** The caret's place when the list was closed; it stays closed until the caret moves. A stored draft opens none. */
  const [closedAt, setClosedAt] = useState<number | null>(caret)
  const [isWriting, setIsWriting] = useState(false)

  const isWanted = isWriting && !locked && caret !== closedAt
  const trigger = useMemo(() => (isWanted ? findAutocompleteTrigger(text, caret) : null), [isWanted, text, caret])
  const items = useSuggestions(trigger, sources)
  // The items can shrink while the text stays the same: index 5 with 3 items left becomes 2. With
  // no items it is -1, but then isOpen is false and the index is not used.
  const activeIndex = highlight.text === text ? Math.min(highlight.index, items.length - 1) : 0
  const setActiveIndex = (index: number) => setHighlight({ text, index })

  function pick({ insert, markup }: Suggestion) {
    const completed = insertCompletion(text, trigger!, insert)
    // Read from the ref, not from the render, so that markup added since then is not lost.
    const { map } = draft.latest.current
    draft.write(completed.text, { caret: completed.caret, map: markup ? { ...map, [insert]: markup } : map })
  }

  const trackCaret = ({ currentTarget }: { currentTarget: HTMLTextAreaElement }) => {
    draft.setCaret(currentTarget.selectionEnd)
    // Closed at 4 and moved to 5, the list may open again, also when the caret later returns to 4.
    if (currentTarget.selectionEnd !== closedAt) setClosedAt(null)
  }

  const isOpen = trigger !== null && items.length > 0
  return {
    list: isOpen && (
      <Autocomplete
        id={LIST_ID}
        className="chat-suggestions"
        variant={VARIANTS[trigger.kind]}
        label={t(`autocomplete.label.${LABELS[trigger.kind]}`)}
        items={items}
        activeIndex={activeIndex}
        onActiveIndexChange={setActiveIndex}
        onSelect={pick}
      />
    ),
    handleKey: (event) =>
      isOpen &&
      handleAutocompleteKeys(event, {
        count: items.length,
        activeIndex,
        setActiveIndex,
        onPick: () => pick(items[activeIndex]!),
        onClose: () => setClosedAt(caret),
      }),
    inputProps: {
      'aria-autocomplete': 'list',
      'aria-controls': isOpen ? LIST_ID : undefined,
      'aria-activedescendant': isOpen ? autocompleteOptionId(LIST_ID, activeIndex) : undefined,
      onSelect: trackCaret,
      onClick: trackCaret,
      onFocus: () => setIsWriting(true),
      onBlur: () => setIsWriting(false),
    },
  }
}
