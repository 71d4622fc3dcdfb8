/*
 * Draws the reactions in the salon store as bubbles, each in its own lane, and the overflow as a
 * count. They are hidden from screen readers.
 */
import type { CSSProperties } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSalonStore } from '../salonStore'

/** Everybody's reactions, rising at the edge of the picture. */
export function FloatingReactions() {
  const { t } = useI18nNamespace('cinema')
  const floating = useSalonStore((state) => state.floating)
  const overflow = useSalonStore((state) => state.overflow)
  // An overflow without bubbles still shows its count.
  if (floating.length === 0 && overflow === 0) return null
  return (
    <div className="cin-floats" aria-hidden="true">
      {floating.map(({ id, emoji, lane }) => (
        <span key={id} className="cin-bubble" style={{ '--cin-lane': lane } as CSSProperties}>
          {emoji}
        </span>
      ))}
      {overflow > 0 && <span className="cin-pill">{t('reactions.more', { count: overflow })}</span>}
    </div>
  )
}
