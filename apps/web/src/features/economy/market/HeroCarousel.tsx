/*
 * Shows the slides side by side in a scrolling track and moves to the next one at a fixed
 * interval. Buttons, dots and the timer all go through goTo, which sets the current slide at once
 * and then scrolls to it. Scrolling by hand works the other way round: followScroll derives the
 * current slide from the scroll position. The heading ref keeps the two apart, so that a scroll
 * started by goTo does not change the current slide on its way.
 */
import { textIn } from '@kelva/contract/localizedText'
import type { MarketSlide } from '@kelva/contract/market'
import { Button, IconButton, useReducedMotion } from '@kelva/ui'
import { type FocusEvent, useEffect, useRef, useState } from 'react'
import { Link } from 'react-router'
import { isInAppPath } from '../../../core/routes/inAppPath'
import { MarketArt } from '../items/MarketArt'
import { useMarketText } from '../useMarketText'
import './hero.css'

export const HERO_INTERVAL_MS = 7000

/** The market's large slides, which change by themselves: not on hover or focus, nor while the page is hidden. */
export function HeroCarousel({ slides }: { slides: readonly MarketSlide[] }) {
  const { t } = useMarketText()
  const track = useRef<HTMLDivElement>(null)
  /** The slide that is scrolled into view; slides passed on the way do not count as current. */
  const heading = useRef<number | null>(null)
  const [shown, setShown] = useState(0)
  // Kept apart from hover and focus, so that moving the pointer away does not undo a press on the
  // pause button.
  const [isPaused, setIsPaused] = useState(false)
  const [isPointedAt, setIsPointedAt] = useState(false)
  // Stays true while the focus moves between controls inside the carousel, since a blur counts
  // only when the focus goes elsewhere.
  const [hasFocus, setHasFocus] = useState(false)
  const isStill = useReducedMotion()

  const count = slides.length
  // If the list gets shorter, the stored index may be past its end: with 5 shown and 3 slides
  // left, the current one is 2.
  const current = Math.min(shown, count - 1)
  // With reduced motion the slides change only by hand, so there is no pause button either.
  const movesByItself = count > 1 && !isStill
  const isRunning = movesByItself && !isPaused && !isPointedAt && !hasFocus

  function goTo(index: number) {
    // Wraps at both ends: with 3 slides, -1 becomes 2 and 3 becomes 0. Adding the count first
    // matters, because the remainder of -1 would be negative.
    const next = (index + count) % count
    heading.current = next
    track.current?.scrollTo({ left: next * track.current.clientWidth, behavior: isStill ? 'auto' : 'smooth' })
    setShown(next)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: every slide gets its full time, however it was reached.
  useEffect(() => {
    if (!isRunning) return
    // The timer keeps running while the page is hidden, and its ticks then do nothing. A change of
    // the current slide restarts it through the dependencies.
    const timer = setInterval(() => !document.hidden && goTo(current + 1), HERO_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [isRunning, current, count])

  function followScroll() {
    const { scrollLeft = 0, clientWidth = 0 } = track.current ?? {}
    // A track without a width would make the division below give NaN as the index.
    if (clientWidth === 0) return
    const nearest = Math.min(count - 1, Math.max(0, Math.round(scrollLeft / clientWidth)))
    // On the way from slide 0 to 2 in a track 1000 wide, a position of 1000 gives 1 and is
    // ignored. From 1500 on the nearest is 2, the target, so the ref is cleared and later
    // scrolling counts again.
    if (heading.current === null) setShown(nearest)
    else if (heading.current === nearest) heading.current = null
  }
  // A wheel or touch may stop the smooth scroll before it reaches its target; without this,
  // followScroll would go on waiting for that slide.
  const takeOver = () => {
    heading.current = null
  }

  // Comes after the hooks, which React needs in the same order on every render.
  if (count === 0) return null
  return (
    <section
      className="eco-hero"
      aria-roledescription={t('hero.carousel')}
      aria-label={t('hero.label')}
      onPointerEnter={() => setIsPointedAt(true)}
      onPointerLeave={() => setIsPointedAt(false)}
      onFocus={() => setHasFocus(true)}
      onBlur={(event: FocusEvent) => !event.currentTarget.contains(event.relatedTarget) && setHasFocus(false)}
    >
      <div
        ref={track}
        className="eco-hero-track"
        aria-live={movesByItself && !isPaused ? 'off' : 'polite'}
        onScroll={followScroll}
        onWheel={takeOver}
        onTouchStart={takeOver}
      >
        {slides.map((slide, index) => (
          <Slide
            key={slide.id}
            slide={slide}
            position={t('hero.position', { index: index + 1, count })}
            isCurrent={index === current}
          />
        ))}
      </div>
      {count > 1 && (
        <div className="eco-hero-controls">
          <IconButton icon="back" size="sm" label={t('hero.previous')} onClick={() => goTo(current - 1)} />
          <div className="eco-hero-dots">
            {slides.map((slide, index) => (
              <button
                key={slide.id}
                type="button"
                aria-label={t('hero.goTo', { index: index + 1, count })}
                aria-current={index === current || undefined}
                onClick={() => goTo(index)}
              />
            ))}
          </div>
          <IconButton icon="forward" size="sm" label={t('hero.next')} onClick={() => goTo(current + 1)} />
          {movesByItself && (
            <Button size="sm" variant="ghost" onClick={() => setIsPaused(!isPaused)}>
              {t(isPaused ? 'hero.play' : 'hero.pause')}
            </Button>
          )}
        </div>
      )}
    </section>
  )
}

interface SlideProps {
  slide: MarketSlide
  /** Its place among the other slides, as text. */
  position: string
  /**
   * The other slides stay in the track but are hidden from screen readers, and their links are
   * skipped by the Tab key.
   */
  isCurrent: boolean
}

/**
 * Draws one slide with its picture, texts and link. A target that isInAppPath does not accept is
 * replaced by the market's own page.
 */
function Slide({ slide: { title, subtitle, image, to, cta }, position, isCurrent }: SlideProps) {
  const { t, lang } = useMarketText()
  const more = textIn(subtitle, lang)
  return (
    <div
      role="group"
      className="eco-slide"
      aria-roledescription={t('hero.slide')}
      aria-label={position}
      aria-hidden={!isCurrent}
    >
      <MarketArt image={image} sizes="(max-width: 1180px) 100vw, 1180px" />
      <div className="eco-slide-text">
        <h2 className="qv-t-h1">{textIn(title, lang)}</h2>
        {more && <p className="qv-t-body">{more}</p>}
        <Link
          to={isInAppPath(to) ? to : '/market'}
          className="qv-btn qv-btn--primary qv-btn--sm"
          tabIndex={isCurrent ? undefined : -1}
        >
          {textIn(cta, lang)}
        </Link>
      </div>
    </div>
  )
}
