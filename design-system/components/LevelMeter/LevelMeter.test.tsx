/*
 * Checks that the bar keeps one decimal while the announced level is whole, both within the
 * meter's range.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { LevelMeter } from './LevelMeter'

// -12.34 lies 87.66 above the floor, hence 87.7%.
test.each([
  [-120, '0%', '-100'],
  [-12.34, '87.7%', '-12'],
  [3, '100%', '0'],
  [-0.2, '99.8%', '0'],
])('%f dBFS fills %s and is read as %s', (db, width, value) => {
  render(<LevelMeter db={db} />)
  const meter = screen.getByRole('meter', { name: 'Giriş seviyesi' })
  expect((meter.firstElementChild as HTMLElement).style.width).toBe(width)
  expect([meter.getAttribute('aria-valuenow'), meter.getAttribute('aria-valuetext')]).toEqual([value, `${value} dB`])
})
