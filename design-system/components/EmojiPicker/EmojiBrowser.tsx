/*
 * Turns the given categories into sections, lays them out as one long grid and lets the user
 * search, move and pick. sectionsOf decides what is on offer and layOutGrid gives each emoji a
 * position; the keys, the pointer and pick all refer to an emoji by that position. offset and
 * viewHeight tell the grid which rows to render. The parent owns recents, favourites and skin
 * tone, while this component keeps the query, the active position, the scroll state and the two
 * lists as they were at opening.
 */
import { type KeyboardEvent, useEffect, useId, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { isComposing } from '../../composing'
import { joinClassNames } from '../../joinClassNames'
import { type UiText, useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import { Input } from '../Input/Input'
import { Skeleton } from '../Skeleton/Skeleton'
import { EmojiFace } from './EmojiFace'
import { EmojiGrid, emojiOptionId } from './EmojiGrid'
import { type EmojiCategory, type EmojiItem, emojiInTone, type PickedEmoji } from './emojiItems'
import { searchEmoji } from './emojiSearch'
import { layOutGrid, moveInGrid, offsetToShow, rowAt } from './gridLayout'
import { SkinTones } from './SkinTones'

const MAX_RECENTS = 27
const PLACEHOLDERS = 54
/**
 * Also used when the area reports a height of 0, so that rows are rendered even where there is no
 * layout to measure.
 */
const HEIGHT_UNTIL_MEASURED = 320
const ARROWS = ['ArrowRight', 'ArrowLeft', 'ArrowDown', 'ArrowUp']
/**
 * One shared array, because favorites reaches the memoized rows of the grid: a new empty array on
 * each render would make all of them render again.
 */
const NONE: readonly string[] = []

export interface EmojiBrowserProps {
  /** Nothing while they are loading. */
  categories: readonly EmojiCategory[] | null | undefined
  /** Identifiers, most recent first. */
  recents?: readonly string[]
  favorites?: readonly string[]
  onToggleFavorite?: (id: string) => void
  /** 0 for the default, then 1 to 5 from light to dark. */
  skinTone?: number
  onSkinToneChange?: (tone: number) => void
  /** `keepOpen` when the user wants to pick more. */
  onPick?: (emoji: PickedEmoji, keepOpen: boolean) => void
  autoFocus?: boolean
  label: string
}

function sectionsOf(
  categories: readonly EmojiCategory[],
  query: string,
  recents: readonly string[],
  favorites: readonly string[],
  text: UiText,
): EmojiCategory[] {
  // A search replaces all other sections, so an emoji is not listed a second time as a favourite
  // or recent one. This section stays even without results; the empty message depends on the
  // number of emoji, not of sections.
  if (query.trim()) {
    return [{ id: 'search', label: text('emoji.results'), icon: 'search', emojis: searchEmoji(categories, query) }]
  }
  // One pass over the categories resolves both lists, and with nothing to look up the pass is
  // skipped. If two categories carry the same identifier, the first one counts.
  const wanted = new Set([...favorites, ...recents])
  const found = new Map<string, EmojiItem>()
  for (const { emojis } of wanted.size > 0 ? categories : []) {
    for (const emoji of emojis) if (wanted.has(emoji.id) && !found.has(emoji.id)) found.set(emoji.id, emoji)
  }
  // Keeps the order of the identifiers and drops those that no category has: of c:9 and +1, with
  // c:9 unknown, just +1 remains. The recents are cut to MAX_RECENTS after this, so unknown ones
  // take up no place.
  const known = (ids: readonly string[]) => ids.flatMap((id) => found.get(id) ?? [])
  const sections: EmojiCategory[] = [
    { id: 'favorites', label: text('emoji.favorites'), icon: 'star', emojis: known(favorites) },
    { id: 'recent', label: text('emoji.recent'), icon: 'clock', emojis: known(recents).slice(0, MAX_RECENTS) },
    ...categories,
  ]
  // Empty sections must go before the layout is made, because the rail uses the index of a section
  // to look up its place in layout.sectionTops.
  return sections.filter(({ emojis }) => emojis.length > 0)
}

/** Search, categories and the grid of emoji. The search field keeps the focus and names the active emoji. */
export function EmojiBrowser({
  categories,
  recents = NONE,
  favorites = NONE,
  onToggleFavorite,
  skinTone = 0,
  onSkinToneChange,
  onPick,
  autoFocus = true,
  label,
}: EmojiBrowserProps) {
  const text = useUiText()
  const listId = useId()
  const search = useRef<HTMLInputElement>(null)
  const scroller = useRef<HTMLDivElement>(null)
  const [query, setQuery] = useState('')
  // A position in layout.emojis rather than an identifier, since one emoji can stand among the
  // favourites, the recents and in its own category at once.
  const [active, setActive] = useState<number | null>(null)
  const [offset, setOffset] = useState(0)
  const [viewHeight, setViewHeight] = useState(HEIGHT_UNTIL_MEASURED)

  // Picking and marking change both lists, but the grid must not move under the pointer while it is open.
  const [atOpening] = useState({ recents, favorites })
  // Built from the lists as they were at opening. The grid still receives the current favorites,
  // so a mark changes at once although the favourites section does not.
  const sections = useMemo(
    () => (categories ? sectionsOf(categories, query, atOpening.recents, atOpening.favorites, text) : []),
    [categories, query, atOpening, text],
  )
  const layout = useMemo(() => layOutGrid(sections), [sections])
  const activeEmoji = active === null ? undefined : layout.emojis[active]
  // One pixel further, to ask inside a row and not on its edge: after a jump to a section that
  // begins at 110, the row at 111 is that section's own.
  const currentSection = layout.rows[rowAt(layout, offset + 1)]?.section

  useEffect(() => {
    // A dialog around the picker lets the focus out only after the picker's layer has registered, which comes next. And
    // the layer is not in its place yet: scrolling there would move the page.
    if (autoFocus) queueMicrotask(() => search.current?.focus({ preventScroll: true }))
  }, [autoFocus])

  // Measures before the first paint and again on each change of size. Running once is enough
  // because the scroll area stays mounted while its content changes between placeholders, grid and
  // empty message.
  useLayoutEffect(() => {
    const area = scroller.current
    if (!area) return
    const measure = () => setViewHeight(area.clientHeight || HEIGHT_UNTIL_MEASURED)
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(area)
    return () => observer.disconnect()
  }, [])

  // Sets the offset along with the element, so the rows at the target are rendered without waiting
  // for the scroll event.
  const scrollTo = (top: number) => {
    if (scroller.current) scroller.current.scrollTop = top
    setOffset(top)
  }

  // Both Enter and a click end here, so this one check keeps locked emoji from being picked. It
  // also covers a position with no emoji, such as Enter on an empty result.
  function pick(position: number, keepOpen: boolean) {
    const emoji = layout.emojis[position]
    if (!emoji || emoji.locked) return
    const { id, name, src } = emoji
    onPick?.({ id, name, native: emojiInTone(emoji, skinTone), src }, keepOpen)
  }

  function onKeyDown(event: KeyboardEvent) {
    if (isComposing(event)) return
    // With nothing active, Enter takes the first emoji of the grid: a favourite if there is one,
    // else the most recent.
    if (event.key === 'Enter') pick(active ?? 0, event.shiftKey)
    else if (ARROWS.includes(event.key)) {
      const next = moveInGrid(layout, active, event.key)
      setActive(next)
      if (next !== null) scrollTo(offsetToShow(layout, next, offset, viewHeight))
    } else return
    // Reached for Enter and the arrows alone. It keeps the arrows from moving the text cursor and
    // Enter from submitting a form around the picker; other keys have returned and go on typing.
    event.preventDefault()
  }

  // Positions belong to the layout of the old query, so the active one is set anew: the first
  // result for a search, nothing for a blank field. The new list is shown from its top.
  function changeQuery(next: string) {
    setQuery(next)
    setActive(next.trim() ? 0 : null)
    scrollTo(0)
  }

  const hasEmoji = layout.emojis.length > 0
  return (
    <>
      <div className="qv-emojipick-search">
        <Input
          ref={search}
          size="sm"
          icon="search"
          role="combobox"
          autoComplete="off"
          aria-expanded={hasEmoji}
          aria-controls={listId}
          aria-autocomplete="list"
          aria-activedescendant={activeEmoji && active !== null ? emojiOptionId(listId, active) : undefined}
          aria-label={text('emoji.search')}
          placeholder={text('emoji.search')}
          fieldClassName="qv-emojipick-field"
          value={query}
          onChange={(event) => changeQuery(event.target.value)}
          onKeyDown={onKeyDown}
        />
        <SkinTones
          tone={skinTone}
          onToneChange={(tone) => {
            onSkinToneChange?.(tone)
            // The tone button that was clicked disappears as its group closes, so the focus has to
            // be put back for the keys to work on.
            search.current?.focus()
          }}
        />
      </div>
      {!query.trim() && (
        <nav className="qv-emojipick-rail" aria-label={text('emoji.categories')}>
          {sections.map((section, index) => (
            <button
              key={section.id}
              type="button"
              aria-label={section.label}
              title={section.label}
              aria-current={index === currentSection || undefined}
              className={joinClassNames('qv-emojipick-jump', index === currentSection && 'is-on')}
              onClick={() => scrollTo(layout.sectionTops[index]!)}
            >
              {section.iconNode ?? <Icon name={section.icon ?? 'emoji'} size={18} />}
            </button>
          ))}
        </nav>
      )}
      <div
        ref={scroller}
        id={listId}
        className="qv-emojipick-grid"
        {...(hasEmoji && { role: 'listbox', 'aria-label': label })}
        aria-busy={!categories || undefined}
        onScroll={(event) => setOffset(event.currentTarget.scrollTop)}
      >
        {!categories ? (
          <div role="status" aria-label={text('emoji.loading')} className="qv-emojipick-loading">
            {Array.from({ length: PLACEHOLDERS }, (_, index) => (
              <Skeleton key={index} w={28} h={28} r={8} />
            ))}
          </div>
        ) : hasEmoji ? (
          <EmojiGrid
            id={listId}
            sections={sections}
            layout={layout}
            offset={offset}
            viewHeight={viewHeight}
            active={active}
            tone={skinTone}
            favorites={favorites}
            onActivate={setActive}
            onPick={pick}
            onToggleFavorite={onToggleFavorite}
          />
        ) : (
          <div role="status" className="qv-emojipick-empty">
            <b>{text('emoji.empty')}</b>
            <span>{text('emoji.emptyHint')}</span>
          </div>
        )}
      </div>
      <div className={joinClassNames('qv-emojipick-foot', !activeEmoji && 'is-hint')} aria-live="polite">
        {activeEmoji ? (
          <>
            <span className="qv-emojipick-shown" aria-hidden="true">
              <EmojiFace emoji={activeEmoji} tone={skinTone} />
            </span>
            <span className="qv-truncate">
              <b>:{activeEmoji.name}:</b>
              {activeEmoji.locked && ` · ${activeEmoji.lockedReason ?? text('emoji.locked')}`}
            </span>
            {onToggleFavorite && !activeEmoji.locked && (
              <span className="qv-emojipick-tip" aria-hidden="true">
                {text(favorites.includes(activeEmoji.id) ? 'emoji.favorite.remove' : 'emoji.favorite.add')}
              </span>
            )}
          </>
        ) : (
          text('emoji.hint')
        )}
      </div>
    </>
  )
}
