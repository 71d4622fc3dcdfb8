import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { THEME_TOKENS } from './index'

const sheet = readFileSync(join(import.meta.dirname, 'themes.css'), 'utf8')

/** The colour tokens of a theme's own block, without the brand colours that are bound over some of them. */
function block(theme: string): Record<string, string> {
  const body = new RegExp(`\\[data-theme="${theme}"\\] \\{\\s*color-scheme: [^}]+`).exec(sheet)?.[0] ?? ''
  return Object.fromEntries(
    [...body.matchAll(/--([\w-]+):\s*([^;]+);/g)].map(([, name, value]) => [
      name,
      value!.replace(/\s+/g, ' ').toLowerCase(),
    ]),
  )
}

const luminance = (hex: string) => {
  const [r, g, b] = [1, 3, 5].map((at) => {
    const part = Number.parseInt(hex.slice(at, at + 2), 16) / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!
}
const contrast = (a: string, b: string) => {
  const [dark, bright] = [luminance(a), luminance(b)].sort((x, y) => x - y)
  return (bright! + 0.05) / (dark! + 0.05)
}

test.each(Object.entries(THEME_TOKENS))(
  'the sheet draws %s with the values that code computes with',
  (theme, tokens) => {
    const asData = Object.fromEntries(Object.entries(tokens).map(([name, value]) => [name, value.toLowerCase()]))
    expect(block(theme)).toEqual(asData)
  },
)

/** The visible colour of a translucent fill on an opaque surface. */
function over(fill: string, surface: string): string {
  const [r, g, b, alpha] = fill.match(/[\d.]+/g)!.map(Number) as [number, number, number, number]
  const mixed = [r, g, b].map((part, index) => {
    const below = Number.parseInt(surface.slice(1 + 2 * index, 3 + 2 * index), 16)
    return Math.round(part * alpha + below * (1 - alpha))
  })
  return `#${mixed.map((part) => part.toString(16).padStart(2, '0')).join('')}`
}

test('high contrast has every token, and text and lines at 7:1 on every surface, tinted or not', () => {
  const tokens = block('high-contrast')
  expect(Object.keys(tokens)).toEqual(Object.keys(THEME_TOKENS.midnight))
  const surfaces = Object.keys(tokens).filter((name) => name.startsWith('bg-'))
  const drawn = Object.keys(tokens).filter((name) =>
    /^(text-(?!on-accent)|line|role-|status-|success|warning|danger$|live$|focus-ring|accent-line)/.test(name),
  )
  const weak = drawn.flatMap((name) =>
    surfaces
      .filter((surface) => contrast(tokens[name]!, tokens[surface]!) < 7)
      .map((surface) => `${name} on ${surface}`),
  )
  expect(weak).toEqual([])
  for (const surface of surfaces) {
    const tinted = (text: string, fill: string) => contrast(tokens[text]!, over(tokens[fill]!, tokens[surface]!))
    expect(tinted('danger', 'danger-soft'), surface).toBeGreaterThan(7)
    expect(tinted('text-link', 'accent-soft'), surface).toBeGreaterThan(7)
    expect(tinted('text-link', 'mention-bg'), surface).toBeGreaterThan(7)
  }
  for (const fill of ['action-primary', 'action-primary-hover', 'action-primary-pressed', 'danger-fill', 'live-fill']) {
    expect(contrast(tokens['text-on-accent']!, tokens[fill]!), fill).toBeGreaterThan(7)
  }
})
