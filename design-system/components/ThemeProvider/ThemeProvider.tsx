/*
 * Works out which theme and motion apply, writes them to the root element and shares them through
 * a context. A preference comes from the caller's prop or, without one, from the provider's own
 * state; `system` is then replaced by what the media queries say. The setters update that state
 * and tell the caller, and `useTheme` and `useReducedMotion` read the result.
 */
import { THEME_GROUNDS, type Theme, type ThemePreference } from '@kelva/tokens/themes'
import { createContext, type ReactNode, useContext, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useMediaQuery } from '../../mediaQuery'

export type MotionPreference = 'system' | 'reduce' | 'full'

export interface ThemeState {
  preference: ThemePreference
  resolved: Theme
  motion: MotionPreference
  reducedMotion: boolean
  setPreference(preference: ThemePreference): void
  setMotion(motion: MotionPreference): void
}

export interface ThemeProviderProps {
  preference?: ThemePreference
  motion?: MotionPreference
  onPreferenceChange?: (preference: ThemePreference) => void
  onMotionChange?: (motion: MotionPreference) => void
  /** The element that receives the attributes; the document root by default. */
  target?: HTMLElement | null
  children?: ReactNode
}

const PREFERS_LIGHT = '(prefers-color-scheme: light)'
const PREFERS_REDUCED_MOTION = '(prefers-reduced-motion: reduce)'

/**
 * Null marks the absence of a provider, which the two hooks below treat differently.
 */
const ThemeContext = createContext<ThemeState | null>(null)

/** Turns the theme and motion preferences into attributes of the root element, which the style sheets respond to. */
export function ThemeProvider({
  preference,
  motion,
  onPreferenceChange,
  onMotionChange,
  target,
  children,
}: ThemeProviderProps) {
  const [ownPreference, setOwnPreference] = useState<ThemePreference>(preference ?? 'midnight')
  const [ownMotion, setOwnMotion] = useState<MotionPreference>(motion ?? 'system')
  const prefersLight = useMediaQuery(PREFERS_LIGHT)
  const systemReducesMotion = useMediaQuery(PREFERS_REDUCED_MOTION)

  // A prop wins for as long as it is given, so a caller that passes one must also store what the
  // callback reports, or the theme stays as it is.
  const shown = preference ?? ownPreference
  const shownMotion = motion ?? ownMotion
  // `system` leads to `light` or `midnight` only; the other themes have to be chosen by name.
  const resolved: Theme = shown === 'system' ? (prefersLight ? 'light' : 'midnight') : shown
  const reducedMotion = shownMotion === 'reduce' || (shownMotion === 'system' && systemReducesMotion)

  // A layout effect runs before the browser paints, so the page is not first shown in the wrong
  // theme.
  useLayoutEffect(() => {
    const root = target ?? document.documentElement
    root.dataset.theme = resolved
    root.dataset.motion = reducedMotion ? 'reduce' : 'full'
    // Makes the browser draw its own parts, such as scroll bars and form controls, to match the
    // theme.
    root.style.colorScheme = THEME_GROUNDS[resolved]
  }, [target, resolved, reducedMotion])

  const callbacks = useRef({ onPreferenceChange, onMotionChange })
  // The setters read the latest callbacks from the ref. If the memo depended on them instead, a
  // caller's inline function would make a new context value at each render and render all readers
  // again.
  callbacks.current = { onPreferenceChange, onMotionChange }
  const state = useMemo<ThemeState>(
    () => ({
      preference: shown,
      resolved,
      motion: shownMotion,
      reducedMotion,
      setPreference(next) {
        setOwnPreference(next)
        callbacks.current.onPreferenceChange?.(next)
      },
      setMotion(next) {
        setOwnMotion(next)
        callbacks.current.onMotionChange?.(next)
      },
    }),
    [shown, resolved, shownMotion, reducedMotion],
  )
  return <ThemeContext.Provider value={state}>{children}</ThemeContext.Provider>
}

export function useTheme(): ThemeState {
  const state = useContext(ThemeContext)
  if (!state) throw new Error('useTheme must be used inside <ThemeProvider>')
  return state
}

/** Whether motion is reduced now: by the provider's rule, or by the system's request outside any provider. */
export function useReducedMotion(): boolean {
  const state = useContext(ThemeContext)
  // Hooks must run at every render, so inside a provider this one gets null in place of a query,
  // and its result is not used.
  const system = useMediaQuery(state ? null : PREFERS_REDUCED_MOTION)
  return state ? state.reducedMotion : system
}
