import { type RefObject, useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react'

/** The module that draws all floating layers. It is heavy, so it is loaded when the first of them is wanted. */
export type OverlayKit = typeof import('./overlays/kit')

let kit: OverlayKit | null = null
let loading: Promise<OverlayKit> | null = null
const waiting = new Set<() => void>()

/** Starts loading the overlay kit, once per page. A failed load is forgotten, so that the next request tries again. */
export function preloadOverlayKit(): Promise<OverlayKit> {
  loading ??= import('./overlays/kit').then(
    (module) => {
      kit = module
      for (const notify of [...waiting]) notify()
      return module
    },
    (error) => {
      loading = null
      throw error
    },
  )
  return loading
}

/** Loads the kit ahead of time. A failure is ignored here, since the code that needs the kit loads it again. */
export const warmOverlayKit = () => void preloadOverlayKit().catch(() => {})

export const loadedOverlayKit = () => kit

function subscribeKit(notify: () => void) {
  waiting.add(notify)
  return () => {
    waiting.delete(notify)
  }
}

const subscribeNothing = () => () => {}
const noKit = () => null

function useKitLoading(wanted: boolean, onFailure?: () => void): void {
  const latest = useRef(onFailure)
  latest.current = onFailure
  useEffect(() => {
    if (!wanted || kit) return
    let current = true
    preloadOverlayKit().catch(() => current && latest.current?.())
    return () => {
      current = false
    }
  }, [wanted])
}

/** False until the flag has been true once, true from then on. */
export function useStickyTrue(flag: boolean): boolean {
  const seen = useRef(false)
  if (flag) seen.current = true
  return seen.current
}

/**
 * The kit for one layer: nothing before the layer's first opening, and from then on the loaded module, so that the
 * layer stays mounted and can play its exit. A failed load closes the layer again, so that its next opening retries.
 */
export function useLayerKit(open: boolean, close?: () => void): OverlayKit | null {
  const opened = useStickyTrue(open)
  useKitLoading(open, close)
  // A page has hundreds of closed tooltips; the arrival of the kit must not render them.
  return useSyncExternalStore(opened ? subscribeKit : subscribeNothing, opened ? loadedOverlayKit : noKit, noKit)
}

let pendingLayers = 0
/** Whether the user has opened something whose code is still on the way. */
export const isLayerPending = () => pendingLayers > 0

/** Lets the user dismiss an overlay that is open while its code is still on the way. */
export function usePendingDismiss(active: boolean, dismiss: () => void, trigger?: RefObject<Element | null>): void {
  const latest = useRef(dismiss)
  latest.current = dismiss
  useEffect(() => {
    if (!active) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key === 'Escape') latest.current()
    }
    const onPointerDown = (event: PointerEvent) => {
      if (!trigger?.current?.contains(event.target as Node)) latest.current()
    }
    document.addEventListener('keydown', onKeyDown, true)
    document.addEventListener('pointerdown', onPointerDown, true)
    pendingLayers += 1
    return () => {
      pendingLayers -= 1
      document.removeEventListener('keydown', onKeyDown, true)
      document.removeEventListener('pointerdown', onPointerDown, true)
    }
  }, [active, trigger])
}

export type SetOpen = (next: boolean | ((current: boolean) => boolean)) => void

/** The open state of an overlay: the caller's `open` when given, its own otherwise. Only real changes are reported. */
export function useOpenState(
  open: boolean | undefined,
  defaultOpen = false,
  onOpenChange?: (open: boolean) => void,
): [boolean, SetOpen] {
  const [own, setOwn] = useState(defaultOpen)
  const value = open ?? own
  const latest = useRef({ value, controlled: open !== undefined, onOpenChange })
  latest.current = { value, controlled: open !== undefined, onOpenChange }

  const setOpen = useCallback<SetOpen>((next) => {
    const state = latest.current
    const wanted = typeof next === 'function' ? next(state.value) : next
    if (wanted === state.value) return
    if (!state.controlled) {
      state.value = wanted // a second change before the next render must see the first
      setOwn(wanted)
    }
    state.onOpenChange?.(wanted)
  }, [])
  return [value, setOpen]
}

// Whether the last press was a key. Menus need it at the moment they open, which may be before their code has arrived.
let lastPressWasKey = false
if (typeof document !== 'undefined') {
  document.addEventListener('keydown', () => (lastPressWasKey = true), true)
  document.addEventListener('pointerdown', () => (lastPressWasKey = false), true)
}
export const usedKeyboardLast = () => lastPressWasKey
