/*
 * Checks how preferences and system settings become attributes of the root element, and what the
 * hooks return with and without a provider. A fake `matchMedia` reads the shared `system` object,
 * which `systemPrefers` changes in the middle of a test.
 */
import { act, render, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { ThemeProvider, useReducedMotion, useTheme } from './ThemeProvider'

const system = { matching: new Set<string>(), listeners: new Set<() => void>() }
function systemPrefers(...queries: string[]) {
  system.matching = new Set(queries)
  // The listeners run after the new set is in place, so whatever they read is already up to date.
  for (const notify of system.listeners) notify()
}

beforeEach(() => {
  systemPrefers()
  vi.stubGlobal('matchMedia', (query: string) => ({
    get matches() {
      // Looked up at each read, so a query object that is already held also sees later changes.
      return system.matching.has(query)
    },
    addEventListener: (_: string, listener: () => void) => system.listeners.add(listener),
    removeEventListener: (_: string, listener: () => void) => system.listeners.delete(listener),
  }))
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.unstubAllGlobals()
})

const LIGHT = '(prefers-color-scheme: light)'
const LESS_MOTION = '(prefers-reduced-motion: reduce)'

// The light preference counts only for the theme `system`: `high-contrast` keeps its dark scheme,
// and motion `full` overrules the system's request for less.
test.each([
  ['system', 'system', [], 'midnight', 'full', 'dark'],
  ['system', 'system', [LIGHT, LESS_MOTION], 'light', 'reduce', 'light'],
  ['high-contrast', 'full', [LIGHT, LESS_MOTION], 'high-contrast', 'full', 'dark'],
  ['dusk', 'reduce', [], 'dusk', 'reduce', 'dark'],
] as const)(
  'theme %s and motion %s on a system that prefers %j',
  (theme, motion, prefers, drawn, drawnMotion, scheme) => {
    systemPrefers(...prefers)
    const target = document.createElement('div')
    render(<ThemeProvider preference={theme} motion={motion} target={target} />)
    // Comparing the whole dataset also fails on an attribute that nobody expects.
    expect({ ...target.dataset, scheme: target.style.colorScheme }).toEqual({
      theme: drawn,
      motion: drawnMotion,
      scheme,
    })
  },
)

test('the page follows the system while it is asked to', () => {
  render(<ThemeProvider preference="system" />)
  expect(document.documentElement.dataset.theme).toBe('midnight')
  act(() => systemPrefers(LIGHT))
  expect(document.documentElement.dataset.theme).toBe('light')
})

test('a caller that stores the preference decides; without a provider, only reduced motion can be read', () => {
  const store = vi.fn()
  const { result } = renderHook(useTheme, {
    wrapper: ({ children }) => (
      <ThemeProvider preference="dusk" onPreferenceChange={store}>
        {children}
      </ThemeProvider>
    ),
  })
  act(() => result.current.setPreference('light'))
  expect(store).toHaveBeenCalledWith('light')
  // The callback was told, but the `preference` prop has not changed, so it still decides.
  expect(result.current.resolved).toBe('dusk')

  systemPrefers(LESS_MOTION)
  expect(renderHook(useReducedMotion).result.current).toBe(true)
  // React logs an error thrown while rendering; the mock keeps the expected one out of the test
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(() => renderHook(useTheme)).toThrow('useTheme must be used inside <ThemeProvider>')
})
