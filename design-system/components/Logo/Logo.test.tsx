/*
 * Checks which image file the logo and the symbol choose for a size, surface and colour, and how
 * often assistive technology meets the name. Files are recognised by the `src` that is rendered.
 */
import { brandClearSpace } from '@kelva/brand'
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { BrandSymbol } from './BrandSymbol'
import { Logo, type LogoProps } from './Logo'

/**
 * Leaves the bare file name, such as `kelva-symbol-primary-32`, without folder or extension.
 */
const fileOf = (image: Element | null) => image?.getAttribute('src')?.match(/kelva-[\w-]+/)?.[0]

// The first two are too low for a wordmark and become the symbol; the others stay wordmarks.
test.each<[LogoProps, string]>([
  [{ height: 18 }, 'kelva-symbol-primary-32'],
  [{ height: 18, mono: true, surface: 'light' }, 'kelva-symbol-dark-32'],
  [{ height: 24, surface: 'dark' }, 'kelva-logo-primary-dark-bg-256w'],
  [{ height: 48, surface: 'light', mono: true }, 'kelva-logo-monochrome-dark-512w'],
  [{ height: 300, surface: 'dark', mono: true }, 'kelva-logo-monochrome-white-2048w'],
])('the logo %o is drawn from %s', (props, file) => {
  const { container } = render(<Logo {...props} />)
  expect(fileOf(container.querySelector('img'))).toBe(file)
})

test('a symbol larger than its files takes the largest', () => {
  const { container } = render(<BrandSymbol size={600} />)
  expect(fileOf(container.querySelector('img'))).toBe('kelva-symbol-primary-512')
  expect([brandClearSpace(48), brandClearSpace(64, 'symbol')]).toEqual([6, 13])
})

test('the logo that follows the theme has one name, and a decorative one none', () => {
  const { rerender } = render(<Logo />)
  // Two images are rendered, but a query by role skips the hidden one.
  expect(screen.getAllByRole('img')).toHaveLength(1)
  expect(screen.getByAltText('KELVA')).toBeTruthy()
  rerender(<Logo decorative />)
  expect(screen.queryByRole('img')).toBeNull()
})
