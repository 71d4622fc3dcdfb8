/*
 * Runs one drag on the rail, by pointer or by keyboard, and supplies the state, the indicator line
 * and the text to announce. A start records the entry and a first target; then pointer moves and
 * scrolling, or the arrow keys, choose new targets, which all pass through `aim`. Dropping and
 * cancelling both go through `end`, which stops the listeners and clears the state, and a drop
 * then hands the target to `drop` for saving. A flag outside the hook marks the click that follows
 * a pointer drag, so that the click handler can ask for it.
 */
import type { DragStartEvent } from '@dnd-kit/core'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { folderDisplayName } from '../../../core/communities/folders'
import { useGatewayStore } from '../../../core/realtime/store'
import {
  currentLayout,
  drop,
  dropIndicatorPosition,
  parseRailKey,
  pickRailTarget,
  type RailDropTarget,
  type RailRect,
  railKeyboardTargets,
  staysInPlace,
} from './railTools'

/**
 * Other keys give undefined, by which `onArrow` leaves them alone.
 */
const ARROWS: Partial<Record<string, -1 | 1>> = { ArrowUp: -1, ArrowDown: 1 }

interface RailDragState {
  key: string
  target: RailDropTarget
  keyboard: boolean
}

/**
 * Targets are built anew for each measurement, so they are compared by content, not by identity.
 */
const sameTarget = (a: RailDropTarget, b: RailDropTarget) => JSON.stringify(a) === JSON.stringify(b)

/**
 * Before itself means no move; this serves as the target until a real one is known.
 */
const stay = (key: string): RailDropTarget => ({ kind: 'insert', folderId: null, before: key })

/**
 * The key contains a colon, as in `c:12`, and is escaped before it goes into the selector.
 */
const entryElement = (key: string) =>
  document.querySelector<HTMLElement>(`.qv-rail [data-rail-key="${CSS.escape(key)}"]`)

/** The positions of all entries, from top to bottom. */
function measureRailRects(): RailRect[] {
  return [...document.querySelectorAll<HTMLElement>('.qv-rail [data-rail-key]')].map((element) => {
    const { railKey = '', railFolder, railOpen } = element.dataset
    // These are viewport coordinates, as is the pointer's `clientY`, so they are out of date after
    // any scrolling.
    const { top, bottom, left, width } = element.getBoundingClientRect()
    // For a folder the block spans its whole wrapper, while `top` and `bottom` cover only the
    // element with the key. For other entries the two are equal.
    const folder = railKey.startsWith('f:') ? element.closest('.qv-rfolder') : null
    const block = (folder ?? element).getBoundingClientRect()
    return {
      key: railKey,
      folderId: railFolder ?? null,
      open: railOpen === '1',
      top,
      bottom,
      x: left + width / 2,
      blockTop: block.top,
      blockBottom: block.bottom,
    }
  })
}

function nameOf(key: string): string {
  const state = useGatewayStore.getState()
  const { kind, id } = parseRailKey(key)
  if (kind === 'community') return state.communities[id]?.name ?? ''
  const folder = state.railFolders.find((one) => one.id === id)
  return folder ? folderDisplayName(state, folder) : ''
}

type Translate = (key: string, values?: Record<string, string>) => string

function describeRailTarget(t: Translate, key: string, target: RailDropTarget): string {
  const name = nameOf(key)
  // This check comes first, because a target can name another entry and still leave the dragged
  // one where it is.
  if (staysInPlace(currentLayout(), key, target)) return t('rail.dnd.stay', { name })
  if (target.kind === 'combine') return t('rail.dnd.combine', { name, target: nameOf(`c:${target.communityId}`) })
  if (target.kind === 'into') return t('rail.dnd.into', { name, folder: nameOf(`f:${target.folderId}`) })
  const before = target.before === null ? null : nameOf(target.before)
  if (target.folderId === null) {
    return before === null ? t('rail.dnd.end', { name }) : t('rail.dnd.before', { name, target: before })
  }
  const folder = nameOf(`f:${target.folderId}`)
  return before === null
    ? t('rail.dnd.endOfFolder', { name, folder })
    : t('rail.dnd.beforeInFolder', { name, target: before, folder })
}

/** The entry that a target refers to; the ends of lists have none. */
export function targetKey(target: RailDropTarget): string | null {
  // An insert before null means the end of a list and gives null, while `into` folder 9 gives
  // `f:9`.
  if (target.kind === 'insert') return target.before
  return target.kind === 'into' ? `f:${target.folderId}` : `c:${target.communityId}`
}

/** True between the end of a pointer drag and the click that browsers send after it. */
let swallowsClick = false

const allowClicks = () => {
  swallowsClick = false
}

/** When Escape ends a drag, the button is still down, and releasing it would open the entry. */
function swallowClickOnRelease() {
  swallowsClick = true
  // The click comes right after `pointerup`, before the timer runs, so the flag still holds for it
  // and is cleared afterwards.
  window.addEventListener('pointerup', () => setTimeout(allowClicks), { once: true, capture: true })
  // If no release was seen, the next press clears the flag, or else its click would be lost.
  window.addEventListener('pointerdown', allowClicks, { once: true, capture: true })
}

/** Whether a click only ends a drag. Returns true once. */
export function takeSwallowedClick(): boolean {
  const isSwallowed = swallowsClick
  swallowsClick = false
  return isSwallowed
}

/** One drag from its start to its end, with what is shown and announced meanwhile. */
export function useRailDrag(openFolders: ReadonlySet<Snowflake>, t: Translate) {
  const [drag, setDrag] = useState<RailDragState | null>(null)
  const [line, setLine] = useState<{ x: number; y: number } | null>(null)
  const [announcement, setAnnouncement] = useState('')
  // The same value as `drag`, but readable at once. Listeners made at the start would otherwise
  // see the state of the render they come from.
  const current = useRef<RailDragState | null>(null)
  const places = useRef<{ targets: RailDropTarget[]; index: number }>({ targets: [], index: 0 })
  const pointerY = useRef(0)
  const stopTracking = useRef(() => {})
  // The ref is read at unmount, not at mount, so the listeners of a drag that is still running are
  // removed.
  useEffect(() => () => stopTracking.current(), [])

  function hold(next: RailDragState | null) {
    current.current = next
    setDrag(next)
  }

  function aim(target: RailDropTarget, rects = measureRailRects()) {
    const now = current.current
    if (!now) return
    // An unchanged target is neither stored nor announced again, but the line is still placed
    // anew, as scrolling moves the entries under it.
    if (!sameTarget(now.target, target)) {
      hold({ ...now, target })
      setAnnouncement(describeRailTarget(t, now.key, target))
    }
    setLine(dropIndicatorPosition(rects, target))
  }

  const pointerTarget = (key: string, rects = measureRailRects()) => pickRailTarget(rects, pointerY.current, key)

  function trackPointer(key: string) {
    let frame = 0
    const update = () => {
      frame = 0
      const rects = measureRailRects()
      aim(pointerTarget(key, rects), rects)
    }
    const schedule = () => {
      // A frame number is never 0, so many events before the next frame lead to one measurement.
      frame ||= requestAnimationFrame(update)
    }
    const follow = (event: globalThis.PointerEvent) => {
      pointerY.current = event.clientY
      schedule()
    }
    const watched = [
      ['pointermove', follow],
      ['pointerup', follow],
      ['scroll', schedule],
    ] as [string, EventListener][]
    // Scroll events of inner elements do not bubble; the window gets them only in the capture
    // phase. Removal has to pass the same `true`.
    for (const [type, listener] of watched) window.addEventListener(type, listener, true)
    stopTracking.current = () => {
      cancelAnimationFrame(frame)
      for (const [type, listener] of watched) window.removeEventListener(type, listener, true)
    }
  }

  /** Ends the drag and returns its last state. */
  function end(): RailDragState | null {
    // Taken before `hold(null)` clears it. Without a running drag this is null, and the callers
    // then do nothing.
    const ended = current.current
    stopTracking.current()
    stopTracking.current = () => {}
    hold(null)
    setLine(null)
    return ended
  }

  return {
    drag,
    line,
    announcement,

    onStart({ active, activatorEvent }: DragStartEvent) {
      const key = String(active.id)
      const keyboard = activatorEvent instanceof KeyboardEvent
      let target = stay(key)
      if (keyboard) {
        // The list of places is made once per drag, and the arrow keys only move the index within
        // it.
        const { targets, start } = railKeyboardTargets(currentLayout(), openFolders, key)
        places.current = { targets, index: start }
        target = targets[start] ?? target
      } else {
        // Gives a position to a drag that is dropped or scrolled before the pointer moves again.
        pointerY.current = (activatorEvent as globalThis.PointerEvent).clientY
        trackPointer(key)
      }
      hold({ key, target, keyboard })
      setAnnouncement(t('rail.dnd.picked', { name: nameOf(key) }))
    },

    onArrow(event: KeyboardEvent) {
      const direction = ARROWS[event.code]
      if (!direction) return
      event.preventDefault()
      const { targets, index } = places.current
      // The index stops at both ends: with 3 targets, index 2 and arrow down, it stays 2. An empty
      // list gives -1, which finds no target.
      const next = Math.min(Math.max(index + direction, 0), targets.length - 1)
      const target = targets[next]
      if (!target) return
      places.current = { targets, index: next }
      const key = targetKey(target)
      // Scrolls before `aim`, which measures the positions for the line.
      if (key !== null) entryElement(key)?.scrollIntoView({ block: 'nearest' })
      aim(target)
    },

    onDrop() {
      const dropped = end()
      if (!dropped) return
      const { key, keyboard } = dropped
      // `end` may have cancelled a waiting frame, so the held target can lag behind the pointer.
      // It is worked out again from the last position.
      const target = keyboard ? dropped.target : pointerTarget(key)
      if (!keyboard) {
        swallowsClick = true
        // Clears the flag if the browser sends no click after all.
        setTimeout(allowClicks)
      }
      setAnnouncement(t('rail.dnd.dropped', { name: nameOf(key) }))
      // The new layout shows before the request is answered, and a failure brings its own toast,
      // so nothing waits here.
      void drop(key, target)
      // The list first renders the entry at its new place, and it loses the focus by that.
      if (keyboard) requestAnimationFrame(() => requestAnimationFrame(() => entryElement(key)?.focus()))
    },

    onCancel() {
      const cancelled = end()
      if (!cancelled) return
      // A keyboard drag holds no button down, so there is no click to swallow.
      if (!cancelled.keyboard) swallowClickOnRelease()
      setAnnouncement(t('rail.dnd.cancelled', { name: nameOf(cancelled.key) }))
    },
  }
}
