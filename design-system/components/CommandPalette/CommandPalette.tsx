/*
 * Shows a search field over grouped options, either in a dialog layer or directly in the page. The
 * query makes a round trip: typing calls the caller, who hands back a new query and results, which
 * are then grouped and numbered. That running number is shared by the highlight, the option ids
 * and the key handling, so the flat list and the sections must keep the same order. Focus stays in
 * the field while the active option is only pointed at by its id. Choosing an entry runs its own
 * handler first and then, unless told otherwise, asks the caller to close.
 */
import { type KeyboardEvent, useEffect, useId, useMemo, useRef, useState } from 'react'
import { isComposing } from '../../composing'
import { useEarlyKeys } from '../../earlyKeys'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { useLayerKit } from '../../overlayKit'
import { showInList } from '../../showInList'
import { Chip } from '../Chip/Chip'
import { Icon } from '../Icon/Icon'
import { Keycap } from '../Keycap/Keycap'
import {
  PALETTE_PREFIXES,
  type PaletteItem,
  type PaletteSection,
  paletteSections,
  parsePaletteQuery,
  RECENT,
} from './sections'
import './CommandPalette.css'

/**
 * How many entries PageUp and PageDown move; unlike the arrows they stop at the ends.
 */
const PAGE = 5
/**
 * Kept outside the component so that the default is the same array on each render. A literal in
 * the parameter list would be new every time and defeat the memoised sections.
 */
const NONE: readonly PaletteItem[] = []
const NO_LABELS: Readonly<Record<string, string>> = {}

interface ContentProps {
  onOpenChange: (open: boolean) => void
  /** The query belongs to the caller, who searches and ranks. */
  query: string
  onQueryChange: (query: string) => void
  results: readonly PaletteItem[]
  /** Shown first while the query is blank. */
  recent?: readonly PaletteItem[]
  groupLabels?: Readonly<Record<string, string>>
  placeholder?: string
  closeOnSelect?: boolean
}

export interface CommandPaletteProps extends ContentProps {
  open: boolean
  /** Drawn in the page instead of as a dialog above it. */
  inline?: boolean
}

/** The quick switcher: a search field over a grouped list of what it found. */
export function CommandPalette({ open, inline = false, ...content }: CommandPaletteProps) {
  const text = useUiText()
  const label = text('palette.label')
  const { onOpenChange } = content
  const close = () => onOpenChange(false)
  // Requested only for the dialog form. Until the kit is there, the dialog form draws nothing.
  const kit = useLayerKit(open && !inline, close)
  // Covers the gap in which the dialog counts as open but has no kit to draw it, with the same way
  // to close.
  useEarlyKeys(open && !inline && !kit, close)

  if (!inline) {
    return (
      kit && (
        <kit.PaletteLayer open={open} onOpenChange={onOpenChange} title={label}>
          <PaletteContent {...content} />
        </kit.PaletteLayer>
      )
    )
  }
  return (
    open && (
      <div
        role="dialog"
        aria-label={label}
        className="qv-palette qv-palette--inline"
        onKeyDown={(event) => {
          // During composition Escape belongs to the input method, so it must not close the
          // palette as well.
          if (event.key !== 'Escape' || isComposing(event)) return
          event.preventDefault()
          onOpenChange(false)
        }}
      >
        <PaletteContent {...content} />
      </div>
    )
  )
}

/**
 * Holds everything both forms have in common. It keeps only the highlighted position itself;
 * query, results and open state remain with the caller.
 */
function PaletteContent({
  onOpenChange,
  query,
  onQueryChange,
  results,
  recent = NONE,
  groupLabels = NO_LABELS,
  placeholder,
  closeOnSelect = true,
}: ContentProps) {
  const text = useUiText()
  const listId = `qv-palette-${useId()}`
  // Spaces alone count as blank and keep the recent entries, whereas a lone "#" is already a
  // query.
  const blank = !query.trim()
  const scope = parsePaletteQuery(query)

  const sections = useMemo(
    () => paletteSections({ results, recent: blank ? recent : NONE, recentLabel: text('palette.recent'), groupLabels }),
    [results, recent, blank, groupLabels, text],
  )
  // Flattened in the order in which the sections were numbered, so the entry at place i here is
  // the one whose index is i. Sorting or filtering only one of the two would make Enter choose
  // something other than the highlighted option.
  const items = useMemo(() => sections.flatMap(({ entries }) => entries.map(({ item }) => item)), [sections])

  // A new query starts again at the first match, before any key is handled.
  const [position, setPosition] = useState<{ query: string; index: number | null }>({ query, index: null })
  // Setting state during render makes React render again at once, before anything is committed.
  // The condition ends the loop, because the next pass finds both queries equal.
  if (position.query !== query) setPosition({ query, index: null })
  const firstMatch = items.findIndex((item) => !item.isFallback)
  // In the pass that notices a new query the stored index still belongs to the old one, so it is
  // ignored. Null means that the user has not moved yet.
  const chosen = position.query === query ? position.index : null
  // Without a move the first entry that is no fallback is active: for a fallback followed by two
  // matches that is 1. With fallbacks alone the search gives -1, raised to 0. If the list shrinks
  // from five entries to three, a chosen 4 becomes 2. An empty list gives -1, which stands for no
  // active entry.
  const active = Math.min(chosen ?? Math.max(0, firstMatch), items.length - 1)
  const activate = (index: number) => setPosition({ query, index })

  const field = useRef<HTMLInputElement>(null)
  const list = useRef<HTMLDivElement>(null)
  // The highlight moves without moving focus, so the browser would not scroll to it by itself.
  useEffect(() => {
    if (active >= 0) showInList(list.current, list.current?.querySelector('[aria-selected="true"]'))
  }, [active])

  // Receives undefined when Enter is pressed on an empty list, since the active index is then -1;
  // in that case the palette also stays open.
  function choose(item: PaletteItem | undefined) {
    if (!item) return
    item.onSelect()
    if (closeOnSelect) onOpenChange(false)
  }

  function onKeyDown(event: KeyboardEvent) {
    if (isComposing(event)) return
    const last = items.length - 1
    // The targets are functions so that only the pressed key's one is worked out. With three
    // entries, down from 2 gives 0 and up from 0 gives 2, while PageDown from 0 gives 2.
    const moves: Record<string, () => number> = {
      ArrowDown: () => (active === last ? 0 : active + 1),
      ArrowUp: () => (active === 0 ? last : active - 1),
      PageDown: () => Math.min(active + PAGE, last),
      PageUp: () => Math.max(active - PAGE, 0),
    }
    const move = moves[event.key]
    // Other keys keep their normal effect in the field. The handled ones are prevented even when
    // the list is empty, so the arrows do not move the text cursor.
    if (!move && event.key !== 'Enter') return
    event.preventDefault()
    if (!move) choose(items[active])
    else if (items.length) activate(move())
  }

  return (
    <>
      <div className="qv-palette-search">
        <Icon name="search" size={20} />
        <input
          ref={field}
          type="text"
          role="combobox"
          value={query}
          placeholder={placeholder ?? text('palette.placeholder')}
          aria-label={text('palette.label')}
          aria-expanded="true"
          aria-controls={listId}
          aria-autocomplete="list"
          aria-activedescendant={active < 0 ? undefined : `${listId}-opt-${active}`}
          autoComplete="off"
          spellCheck={false}
          onChange={(event) => onQueryChange(event.target.value)}
          onKeyDown={onKeyDown}
        />
        <Keycap>Esc</Keycap>
      </div>
      <div className="qv-palette-scopes" role="group" aria-label={text('palette.prefix.label')}>
        {PALETTE_PREFIXES.map(({ prefix, text: name }) => (
          <Chip
            key={prefix}
            selected={prefix === scope.prefix}
            onClick={() => {
              onQueryChange(prefix === scope.prefix ? scope.text : prefix + scope.text)
              field.current?.focus()
            }}
          >
            <span className="qv-palette-prefix">{prefix}</span>
            {text(name)}
          </Chip>
        ))}
      </div>
      <div ref={list} id={listId} role="listbox" aria-label={text('palette.results')} className="qv-palette-list">
        {items.length === 0 && (
          <div role="status" className="qv-palette-empty">
            <Icon name="search" size={24} />
            <div className="qv-t-label">{text(blank ? 'palette.hint' : 'palette.empty')}</div>
            {!blank && <div className="qv-t-sm qv-c-3">{text('palette.emptyHint')}</div>}
          </div>
        )}
        {sections.map((section) => (
          <Section
            key={section.key}
            section={section}
            listId={listId}
            active={active}
            onActivate={activate}
            onChoose={choose}
          />
        ))}
      </div>
      <div className="qv-palette-foot" aria-hidden="true">
        <span>
          <Keycap keys={['↑', '↓']} />
          {text('palette.nav')}
        </span>
        <span>
          <Keycap>Enter</Keycap>
          {text('palette.select')}
        </span>
        <span>
          <Keycap>Esc</Keycap>
          {text('palette.close')}
        </span>
      </div>
    </>
  )
}

interface SectionProps {
  section: PaletteSection
  listId: string
  /**
   * A place among all entries and not within this section; -1 when there is none.
   */
  active: number
  onActivate: (index: number) => void
  onChoose: (item: PaletteItem) => void
}

/**
 * Draws one group, whose heading gives the group its accessible name. Preventing the default of
 * mouse down keeps focus in the field, and the click still chooses the entry.
 */
function Section({ section, listId, active, onActivate, onChoose }: SectionProps) {
  const headId = `${listId}-g-${section.key}`
  return (
    <div role="group" aria-labelledby={headId}>
      <div id={headId} className="qv-palette-head qv-t-micro">
        {section.label}
      </div>
      {section.entries.map(({ item, index }) => {
        // Only one section can contain the active number, because numbering runs on across
        // sections. Moving the mouse over an option that is already on sets no state.
        const isOn = index === active
        return (
          // biome-ignore lint/a11y/useFocusableInteractive: the field keeps the focus and names the active option
          <div
            key={item.id}
            id={`${listId}-opt-${index}`}
            role="option"
            aria-selected={isOn}
            className={joinClassNames('qv-palette-option', isOn && 'is-on')}
            onMouseDown={(event) => event.preventDefault()}
            onMouseMove={() => !isOn && onActivate(index)}
            onClick={() => onChoose(item)}
          >
            <span className="qv-palette-lead">
              {item.avatar ?? <Icon name={item.icon ?? (section.key === RECENT ? 'clock' : 'search')} size={18} />}
            </span>
            <span className="qv-palette-title qv-truncate">{item.title}</span>
            {item.subtitle && <span className="qv-t-sm qv-c-3 qv-truncate">{item.subtitle}</span>}
            {item.keys?.length ? <Keycap keys={item.keys} /> : isOn && <Icon name="chevron-right" size={16} />}
          </div>
        )
      })}
    </div>
  )
}
