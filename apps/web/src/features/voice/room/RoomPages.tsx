/*
 * Splits the tiles of a crowded room into pages, with arrow buttons in one component and sideways
 * scrolling in the other. The pager keeps no state: its parent owns the page and receives the
 * wanted one. The phone pages derive theirs from the scroll position, and the dots and the spoken
 * page name follow it. Pages count from 0 in code and from 1 in texts.
 */
import { IconButton, joinClassNames } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { pageCount, pageSlice } from './shapes'
import type { TileEntry } from './tileList'

const TILES_A_PHONE_PAGE = 4

/** The buttons for the other pages of a room with many people. */
export function RoomPager({ page, pages, onPage }: { page: number; pages: number; onPage: (page: number) => void }) {
  // Expects `page` between 0 and `pages - 1`; the two disabled buttons keep `onPage` inside that
  // range. With 3 pages, page 2 reads as 3 and has no next page.
  const { t } = useTranslation('voice')
  return (
    <nav className="room-pager" aria-label={t('room.pages')}>
      <IconButton icon="back" label={t('room.prevPage')} disabled={page === 0} onClick={() => onPage(page - 1)} />
      <span className="qv-t-caption qv-c-2" aria-live="polite">
        {t('room.page', { page: page + 1, pages })}
      </span>
      <IconButton
        icon="forward"
        label={t('room.nextPage')}
        disabled={page === pages - 1}
        onClick={() => onPage(page + 1)}
      />
    </nav>
  )
}

interface RoomPhonePagesProps {
  tiles: readonly TileEntry[]
  /** There is little height for the pages. */
  isLow: boolean
  /** Renders a tile of a page with `count` tiles. */
  render: (tile: TileEntry, count: number) => ReactNode
}

/** The tiles on a phone, on pages that can be swiped. */
export function RoomPhonePages({ tiles, isLow, render }: RoomPhonePagesProps) {
  const { t } = useTranslation('voice')
  // Set by the scroll handler as the nearest whole page: 600 px scrolled at a width of 390 is
  // 1.54, so page 2. A width of 0 is raised to 1 there to avoid dividing by zero.
  const [scrolledTo, setScrolledTo] = useState(0)
  const pages = pageCount(tiles.length, TILES_A_PHONE_PAGE)
  // The number of pages can shrink when people leave, before a scroll event corrects the state.
  // With `scrolledTo` at 2 and 2 pages left, this gives 1, so a dot stays lit.
  const page = Math.min(scrolledTo, pages - 1)
  const name = (index: number) => t('room.page', { page: index + 1, pages })
  return (
    <div className="room-swipe">
      <div
        className="room-swipe-pages"
        role="group"
        aria-label={t('room.pages')}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) =>
          setScrolledTo(Math.round(scrollLeft / Math.max(1, clientWidth)))
        }
      >
        {Array.from({ length: pages }, (_, index) => {
          // The last page may hold fewer tiles, so its real count goes to `render` and the styles.
          // Two tiles are stacked unless the height is low.
          const shown = pageSlice(tiles, index, TILES_A_PHONE_PAGE)
          return (
            <div
              key={index}
              className={joinClassNames('room-swipe-page', shown.length === 2 && !isLow && 'is-stacked')}
              role="group"
              aria-label={name(index)}
              data-count={shown.length}
            >
              {shown.map((tile) => render(tile, shown.length))}
            </div>
          )
        })}
      </div>
      {pages > 1 && (
        <div className="room-dots" aria-hidden="true">
          {Array.from({ length: pages }, (_, index) => (
            <i key={index} className={joinClassNames(index === page && 'is-on')} />
          ))}
        </div>
      )}
      <div className="qv-sr" aria-live="polite">
        {pages > 1 && name(page)}
      </div>
    </div>
  )
}
