import { createContext, type ReactNode, type RefObject } from 'react'

/** What the tooltips of one provider share: the first one waits, those that follow soon after open at once. */
export interface TooltipTiming {
  delayDuration: number
  isOpenDelayedRef: RefObject<boolean>
  isPointerInTransitRef: RefObject<boolean>
  onOpen(): void
  onClose(): void
  onPointerInTransitChange(inTransit: boolean): void
}

export type SkipTimer = RefObject<ReturnType<typeof setTimeout> | undefined>

export const OPEN_DELAY_MS = 400
export const SKIP_WINDOW_MS = 200

export function createTooltipTiming(
  delayDuration: number,
  skipDelayDuration: number,
  skipTimer: SkipTimer,
): TooltipTiming {
  const isOpenDelayedRef = { current: true }
  const isPointerInTransitRef = { current: false }
  return {
    delayDuration,
    isOpenDelayedRef,
    isPointerInTransitRef,
    onOpen() {
      if (skipDelayDuration <= 0) return
      clearTimeout(skipTimer.current)
      isOpenDelayedRef.current = false
    },
    onClose() {
      if (skipDelayDuration <= 0) return
      clearTimeout(skipTimer.current)
      skipTimer.current = setTimeout(() => {
        isOpenDelayedRef.current = true
      }, skipDelayDuration)
    },
    onPointerInTransitChange(inTransit) {
      isPointerInTransitRef.current = inTransit
    },
  }
}

export const TooltipContext = createContext<TooltipTiming>(
  createTooltipTiming(OPEN_DELAY_MS, SKIP_WINDOW_MS, { current: undefined }),
)

export interface TooltipProviderProps {
  /** Wait before a tooltip opens, in ms. */
  delayDuration?: number
  /** How long after one tooltip closed the next opens at once, in ms. */
  skipDelayDuration?: number
  children?: ReactNode
}
