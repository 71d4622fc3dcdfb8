/*
 * Checks the carousel's timing with fake timers in one continuous run, so each step starts from
 * the slide where the last one ended.
 */
import type { MarketSlide } from '@kelva/contract/market'
import { act, fireEvent, screen } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { HERO_INTERVAL_MS, HeroCarousel } from './HeroCarousel'

const slideOf = (id: string): MarketSlide => ({
  id,
  title: { tr: `Slayt ${id}` },
  subtitle: { tr: '' },
  image: null,
  to: '/market',
  cta: { tr: 'Bak' },
})

/**
 * Finds exactly one group, because the slides that are not current are hidden from the
 * accessibility tree.
 */
const current = () => screen.getByRole('group').getAttribute('aria-label')
const wait = (ms: number) => act(async () => vi.advanceTimersByTime(ms))

beforeAll(() => ensureNamespaces(['market']))

test('every slide gets its full time, and none changes on hover, on focus or while the page is hidden', async () => {
  await openApp(<HeroCarousel slides={['1', '2', '3'].map(slideOf)} />)
  // Switched on only after the app has opened, so that opening it runs on real timers.
  vi.useFakeTimers()
  try {
    const hero = screen.getByRole('region', { name: 'Market vitrini' })
    const next = screen.getByRole('button', { name: 'Sonraki slayt' })
    fireEvent.click(next)
    await wait(HERO_INTERVAL_MS - 100)
    fireEvent.click(next)
    // By now 13,800 ms have passed in two parts of 6,900. A timer that was not restarted by the
    // second click would already have left slide 3.
    await wait(HERO_INTERVAL_MS - 100)
    expect(current()).toBe('3 / 3')
    await wait(100)
    expect(current()).toBe('1 / 3')

    fireEvent.pointerEnter(hero)
    await wait(2 * HERO_INTERVAL_MS)
    expect(current()).toBe('1 / 3')
    fireEvent.pointerLeave(hero)

    act(() => next.focus())
    // Moving the focus from one button to another inside the carousel must not start the timer
    // again.
    act(() => screen.getByRole('button', { name: 'Önceki slayt' }).focus())
    await wait(2 * HERO_INTERVAL_MS)
    expect(current()).toBe('1 / 3')
    act(() => (document.activeElement as HTMLElement).blur())

    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
    await wait(2 * HERO_INTERVAL_MS)
    expect(current()).toBe('1 / 3')
    hidden.mockReturnValue(false)
    // The ticks at 7,000 and 14,000 ms fell in the hidden time and did nothing; this wait reaches
    // the third, which moves on.
    await wait(HERO_INTERVAL_MS)
    expect(current()).toBe('2 / 3')
  } finally {
    // Runs even after a failed expectation, so the fake timers do not outlast this test.
    vi.useRealTimers()
  }
})
