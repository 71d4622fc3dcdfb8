/*
 * Pins down the arithmetic behind the generated pictures and the fallbacks for unknown names.
 * Components are rendered to a DOM and compared by their markup, and the generator and ridge
 * outline are also called directly.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Emblem } from './Emblem'
import { PORTRAITS, Portrait } from './Portrait'
import { ridgePath, Scene, seededRandom } from './Scene'

const html = (node: React.ReactElement) => render(node).container.innerHTML

test('the generator follows its fixed arithmetic', () => {
  // Exact equality is fine here, because dividing a 32-bit integer by a power of two loses
  // nothing.
  expect(seededRandom(1)()).toBe((1664525 + 1013904223) / 2 ** 32)
  expect(seededRandom(0)()).toBe(seededRandom(1)())
  expect(seededRandom(2 ** 32 + 5.7)()).toBe(seededRandom(5)())
  // A constant 0 puts both points at 250 + 0.35 × 120 = 292.
  expect(ridgePath(() => 0, 250, 120, 2)).toBe('M0 450L0 250L400 292L800 292L800 450Z')
})

test('a seed reproduces its picture and another gives a different one', () => {
  // Compares just the paths: ridges have plain fills, whereas the sky refers to an id that differs
  // between two renders.
  const shapes = (seed: number, kind = 'peaks') =>
    [...render(<Scene kind={kind} seed={seed} />).container.querySelectorAll('path')].map((path) => path.outerHTML)
  expect(shapes(7)).toEqual(shapes(7))
  expect(shapes(7)).not.toEqual(shapes(8))
})

test('an unknown kind shows the peaks with its own seed and sun', () => {
  const { container } = render(<Scene kind="sea" />)
  expect(container.querySelectorAll('path')).toHaveLength(4)
  expect(container.querySelectorAll('circle')).toHaveLength(1)
  // 220 is the general sun height; a real `peaks` would show 175.
  expect(container.querySelector('circle')?.getAttribute('cy')).toBe('220')
})

test('names from the server never reach built-in members', () => {
  expect(html(<Portrait person="constructor" />)).toBe(html(<Portrait person="cobalt" />))
  expect(html(<Emblem id="toString" />)).toContain('#7C5CFF')
})

test('the beard takes the hair colour unless it has its own', () => {
  const beard = (person: string) => html(<Portrait person={person} />).split('M21.2 29.5')[1]
  expect(beard('cobalt')).toContain('fill="#1F1A1C"')
  expect(beard('pewter')).toContain('fill="#A9ADB8"')
  expect(html(<Portrait person={{ ...PORTRAITS.cobalt!, beard: false }} />)).not.toContain('M21.2 29.5')
})

test('every emblem on a page keeps its own gradients', () => {
  const emblems = Array.from({ length: 80 }, (_, i) => <Emblem key={i} id="development" />)
  const { container } = render(<div>{emblems}</div>)
  const ids = [...container.querySelectorAll('[id]')].map((element) => element.id)
  // Two gradients per tile, so 80 tiles need 160 different ids.
  expect(new Set(ids).size).toBe(2 * emblems.length)
})
