/*
 * Renders the part of the emoji grid that is in view, inside a box as high as the whole layout so
 * that the scroll range stays right. Handlers on that box find the emoji under the pointer through
 * its data-position attribute and report the position, or the identifier for favourites, to the
 * parent. The grid keeps no state; the parent passes the active position back, and the memoized
 * rows limit what renders again.
 */
import { type MouseEvent, memo } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { EmojiFace } from './EmojiFace'
import { type EmojiCategory, type EmojiItem, emojiInTone } from './emojiItems'
import { type GridLayout, type GridRow, rowsInView } from './gridLayout'

interface EmojiGridProps {
  id: string
  sections: readonly EmojiCategory[]
  layout: GridLayout
  /** How far the area around the grid is scrolled, and how much of it shows. */
  offset: number
  viewHeight: number
  active: number | null
  tone: number
  favorites: readonly string[]
  onActivate: (position: number) => void
  onPick: (position: number, keepOpen: boolean) => void
  onToggleFavorite?: (id: string) => void
}

/**
 * Built from the position, because an emoji that appears in several sections would otherwise give
 * the same id to several elements. The search field uses the same function to name the active
 * option, so both sides must agree on listId.
 */
export const emojiOptionId = (listId: string, position: number): string => `${listId}-${position}`

/**
 * The event's target may be the picture or character inside a cell, so the search goes upwards.
 * Headers and gaps give null. Callers must compare with null, as 0 is the valid position of the
 * first emoji.
 */
function positionOf(event: MouseEvent): number | null {
  const option = (event.target as Element).closest<HTMLElement>('[data-position]')
  return option && Number(option.dataset.position)
}

/** The rows in view, each at its place. One set of handlers serves all of them. */
export function EmojiGrid({
  id,
  sections,
  layout,
  offset,
  viewHeight,
  active,
  tone,
  favorites,
  onActivate,
  onPick,
  onToggleFavorite,
}: EmojiGridProps) {
  return (
    <div
      role="presentation"
      className="qv-emojipick-space"
      style={{ height: layout.height }}
      onMouseMove={(event) => {
        const position = positionOf(event)
        // The pointer sends many moves within one cell; the parent hears of the first alone.
        if (position !== null && position !== active) onActivate(position)
      }}
      // The search field keeps the focus.
      onMouseDown={(event) => event.preventDefault()}
      onClick={(event) => {
        const position = positionOf(event)
        if (position !== null) onPick(position, event.shiftKey)
      }}
      onContextMenu={(event) => {
        const position = positionOf(event)
        // Away from an emoji, or without a handler, the browser's own menu still opens. Locked
        // emoji are not excluded here: they can be favourites too.
        if (position === null || !onToggleFavorite) return
        event.preventDefault()
        onToggleFavorite(layout.emojis[position]!.id)
      }}
    >
      {rowsInView(layout, offset, viewHeight).map((row) =>
        row.kind === 'header' ? (
          <div key={row.top} aria-hidden="true" className="qv-emojipick-head qv-truncate" style={{ top: row.top }}>
            {sections[row.section]!.label}
          </div>
        ) : (
          <EmojiRow
            key={row.top}
            listId={id}
            row={row}
            emojis={layout.emojis}
            active={active !== null && active >= row.start && active < row.start + row.count ? active : null}
            tone={tone}
            favorites={favorites}
          />
        ),
      )}
    </div>
  )
}

interface EmojiRowProps {
  listId: string
  row: GridRow
  emojis: readonly EmojiItem[]
  active: number | null
  tone: number
  favorites: readonly string[]
}

/**
 * Memoized so that moving the active emoji leaves most rows alone. For this, the grid passes
 * active as null to each row that does not contain it: with rows starting at 0 and 9, going from 4
 * to 12 changes both rows, going from 4 to 5 just the first. A prop that is created anew on each
 * render would undo this.
 */
const EmojiRow = memo(function EmojiRow({ listId, row, emojis, active, tone, favorites }: EmojiRowProps) {
  const text = useUiText()
  return (
    <div role="presentation" className="qv-emojipick-row" style={{ top: row.top }}>
      {emojis.slice(row.start, row.start + row.count).map((emoji, column) => {
        // Counts through all sections, not within the row: the third cell of a row that starts at
        // 12 has position 14.
        const position = row.start + column
        // Falsy for an emoji that can be picked. Otherwise it joins the accessible name and
        // becomes the tooltip, with a general text where the emoji gives no reason of its own.
        const reason = emoji.locked && (emoji.lockedReason ?? text('emoji.locked'))
        // Undefined for an emoji that has just a picture; its accessible name is then the name
        // between colons alone.
        const character = emojiInTone(emoji, tone)
        const name = `:${emoji.name}:`
        return (
          // biome-ignore lint/a11y/useFocusableInteractive: the search field keeps the focus and names the active option
          <div
            key={position}
            id={emojiOptionId(listId, position)}
            data-position={position}
            role="option"
            aria-selected={position === active}
            aria-disabled={emoji.locked || undefined}
            aria-label={reason ? `${name} — ${reason}` : character ? `${character} ${name}` : name}
            title={reason || name}
            className={joinClassNames(
              'qv-emojipick-cell',
              position === active && 'is-on',
              emoji.locked && 'is-locked',
              favorites.includes(emoji.id) && 'is-fav',
            )}
          >
            <EmojiFace emoji={emoji} tone={tone} />
          </div>
        )
      })}
    </div>
  )
})
