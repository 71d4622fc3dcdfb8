import type { Snowflake } from '@kelva/contract/records'
import { type RefObject, useLayoutEffect, useRef } from 'react'
import { saveScrollAnchor } from '../../../core/messages/drafts'
import { LOCAL_ID_PREFIX } from '../../../core/messages/window'

export const UNREAD_DIVIDER_ID = 'chat-unread-divider'
/** This far from the end, in pixels, still counts as the end. */
const NEAR_END = 48
/** The list settles on its first position without a scroll event that would tell. */
const SECOND_LOOK_MS = 400

interface ScrollTracking {
  /** The element around the scroller. */
  frame: RefObject<HTMLElement | null>
  channelId: Snowflake
  /** Changes when the scroller is mounted again. */
  identity: string | null
  /** Another marker brings another divider, which may be visible without a scroll. */
  readMarker: Snowflake | null
  onDividerSeen: () => void
  /** Gets the message in the middle of the view; null at the end. */
  onPlace: (messageId: Snowflake | null) => void
}

const distanceFromEnd = ({ scrollHeight, scrollTop, clientHeight }: Element) => scrollHeight - scrollTop - clientHeight

/** Remembers where the reader is, and notices when the unread divider was on screen. */
export function useScrollTracking({
  frame,
  channelId,
  identity,
  readMarker,
  onDividerSeen,
  onPlace,
}: ScrollTracking): void {
  const tell = useRef({ onDividerSeen, onPlace })
  useLayoutEffect(() => {
    tell.current = { onDividerSeen, onPlace }
  })

  // Before the first paint, so that nothing announces unread messages that are in view already.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another identity is another scroller, another marker another divider
  useLayoutEffect(() => {
    const scroller = frame.current?.querySelector<HTMLElement>('.qv-chatscroll')
    if (!scroller) return
    let nextFrame = 0

    function look() {
      nextFrame = 0
      if (!scroller?.isConnected || scroller.clientHeight === 0) return
      const isNearEnd = distanceFromEnd(scroller) < NEAR_END
      const place = isNearEnd ? null : messageInTheMiddle(scroller)
      saveScrollAnchor(channelId, place)
      tell.current.onPlace(place)
      const divider = scroller.querySelector(`#${UNREAD_DIVIDER_ID}`)
      if (divider && overlaps(divider, scroller)) tell.current.onDividerSeen()
    }
    const lookSoon = () => {
      nextFrame ||= requestAnimationFrame(look)
    }
    scroller.addEventListener('scroll', lookSoon, { passive: true })
    look()
    lookSoon()
    const secondLook = setTimeout(lookSoon, SECOND_LOOK_MS)
    return () => {
      scroller.removeEventListener('scroll', lookSoon)
      cancelAnimationFrame(nextFrame)
      clearTimeout(secondLook)
    }
  }, [frame, channelId, identity, readMarker])
}

function overlaps(element: Element, area: Element): boolean {
  const inner = element.getBoundingClientRect()
  const outer = area.getBoundingClientRect()
  return inner.bottom > outer.top && inner.top < outer.bottom
}

/** The first message that ends at or below the middle of the view. */
function messageInTheMiddle(scroller: Element): Snowflake | null {
  const rows = scroller.querySelectorAll<HTMLElement>('[data-msg-id]')
  const { top, height } = scroller.getBoundingClientRect()
  let low = 0
  let high = rows.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (rows[middle]!.getBoundingClientRect().bottom < top + height / 2) low = middle + 1
    else high = middle
  }
  const id = rows[low]?.dataset.msgId
  // A message that is being sent has no place to come back to.
  return id && !id.startsWith(LOCAL_ID_PREFIX) ? id : null
}
