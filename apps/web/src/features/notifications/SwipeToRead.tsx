/*
 * Wraps a row so that a sideways swipe by touch or pen marks it as read. The distance from
 * useSwipe shifts the row and picks the side of the hint beneath it; on release the row returns,
 * and onRead runs if the swipe passed. Two refs hold what needs no rendering: whether a read is
 * still running and whether the current press became a swipe.
 */
import { Icon, joinClassNames, useSwipe } from '@kelva/ui'
import { type ReactNode, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

const READ_AT_PX = 80

interface SwipeToReadProps {
  unread: boolean
  onRead: () => Promise<unknown>
  children: ReactNode
}

/** A row that can be swiped aside to mark it as read. */
export function SwipeToRead({ unread, onRead, children }: SwipeToReadProps) {
  const { t } = useTranslation('mobile')
  const [offset, setOffset] = useState(0)
  const [isDragging, setDragging] = useState(false)
  /** The uncovered side; it stays uncovered while the row moves back. */
  const [side, setSide] = useState<'start' | 'end'>('start')
  const isReading = useRef(false)
  /** Browsers still report a tap when a finger has moved a little. */
  const hasMoved = useRef(false)

  const swipe = useSwipe({
    axis: 'x',
    threshold: READ_AT_PX,
    pointerTypes: ['touch', 'pen'],
    enabled: unread,
    onStart() {
      hasMoved.current = true
      setDragging(true)
    },
    onMove(way) {
      setOffset(way)
      if (way !== 0) setSide(way > 0 ? 'start' : 'end')
    },
    onEnd(passed) {
      setDragging(false)
      setOffset(0)
      if (!passed || isReading.current) return
      // Further swipes are ignored until the promise settles; finally clears this after a failure
      // too, so the user can try again.
      isReading.current = true
      void onRead().finally(() => {
        isReading.current = false
      })
    },
  })

  return (
    <div className={joinClassNames('nc-swipe', isDragging && 'is-dragging')}>
      {unread && (
        <div className="nc-swipe-under" data-side={side} aria-hidden="true">
          <Icon name="check" size={18} />
          {t('notifications.rowSwipe')}
        </div>
      )}
      <div
        className="nc-swipe-row"
        style={offset ? { transform: `translateX(${offset}px)` } : undefined}
        onPointerDownCapture={() => {
          // Each press starts afresh, or one swipe would swallow later taps too. Clicks from the
          // keyboard have a detail of 0 and pass regardless.
          hasMoved.current = false
        }}
        onClickCapture={(event) => hasMoved.current && event.detail > 0 && event.stopPropagation()}
        {...swipe}
      >
        {children}
      </div>
    </div>
  )
}
