import type { Snowflake } from '@kelva/contract/records'
import { claimFocus, useCoarsePointer } from '@kelva/ui'
import { type RefObject, useEffect } from 'react'
import { isEditableElement } from '../../../core/frame/keybinds'

let awaited: Snowflake | null = null
/** The box that took the focus by itself. A thread that opens beside its channel may take it over. */
let lastOpened: Element | null = null

/** Called when a thread was started: its message box takes the focus as soon as it is there. */
export function writeNextIn(channelId: Snowflake): void {
  awaited = channelId
}

/** Whether the focus is in something that is being written, except in the dialog that led here. */
function isWritingElsewhere(): boolean {
  const field = document.activeElement
  return isEditableElement(field) && field !== lastOpened && !field?.closest('[role="dialog"]')
}

/** Whether a late answer may move the focus out of `place`: it must not if the user has moved to another field. */
export function isStillIn(place: Element | null): boolean {
  const field = document.activeElement
  return !isEditableElement(field) || (place?.contains(field) ?? false)
}

/**
 * Whether a menu is open already, or something of the same conversation, as its notification settings: moving the focus
 * closes it.
 */
const isLookingAround = (box: Element) =>
  document.querySelector('[role="menu"]') !== null ||
  box.closest('.chat-view')?.querySelector('[aria-haspopup][aria-expanded="true"]') != null

/**
 * Focuses the message box when a conversation opens, or the button that answers what is asked first. Not on touch
 * screens, where the keyboard would cover the messages, nor when the conversation opens at a certain message, which is to
 * be read first.
 */
export function useOpeningFocus(channelId: Snowflake, area: RefObject<HTMLElement | null>, comesToRead: boolean): void {
  const isTouchFirst = useCoarsePointer()
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the opening counts
  useEffect(() => {
    const box = area.current
    if (!box) return
    const isAwaited = awaited === channelId
    if (isAwaited) awaited = null
    else if (isTouchFirst || comesToRead || isWritingElsewhere() || isLookingAround(box)) return
    lastOpened = box
    claimFocus(box)
  }, [channelId, area])
}
