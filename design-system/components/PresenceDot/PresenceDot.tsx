import type { ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import './PresenceDot.css'

const STATUSES = ['online', 'idle', 'dnd', 'offline', 'invisible', 'streaming', 'mobile'] as const

export type PresenceStatus = (typeof STATUSES)[number]

const knownStatus = (status: string): PresenceStatus => STATUSES.find((known) => known === status) ?? 'online'

/** The width of the ring that separates a glyph from its background. */
export const cutRing = (size: number) => Math.max(2, Math.round(0.28 * size))

/** The shapes of a status in a square of the given size; an unknown one is drawn as online. */
export function presenceGlyph(status: string, size: number): ReactNode {
  const half = size / 2
  const disc = <circle cx={half} cy={half} r={half} fill="currentColor" />
  switch (status) {
    case 'idle': {
      const bite = 0.36 * size
      return (
        <path
          d={`M${half} 0A${half} ${half} 0 1 0 ${size} ${half}A${bite} ${bite} 0 0 1 ${half} 0Z`}
          fill="currentColor"
        />
      )
    }
    case 'dnd':
      return (
        <>
          {disc}
          <rect
            className="qv-presence-hole"
            x={0.24 * size}
            y={0.41 * size}
            width={0.52 * size}
            height={0.18 * size}
            rx={0.09 * size}
          />
        </>
      )
    case 'offline':
    case 'invisible':
      return (
        <circle
          cx={half}
          cy={half}
          r={half - 0.14 * size}
          fill="none"
          stroke="currentColor"
          strokeWidth={0.28 * size}
        />
      )
    case 'streaming':
      return (
        <>
          {disc}
          <path
            className="qv-presence-hole"
            d={`M${0.4 * size} ${0.3 * size}L${0.72 * size} ${half}L${0.4 * size} ${0.7 * size}Z`}
          />
        </>
      )
    case 'mobile':
      return (
        <>
          <rect x={0.2 * size} width={0.6 * size} height={size} rx={0.16 * size} fill="currentColor" />
          <rect
            className="qv-presence-hole"
            x={0.32 * size}
            y={0.14 * size}
            width={0.36 * size}
            height={0.56 * size}
            rx={0.05 * size}
          />
        </>
      )
    default:
      return disc
  }
}

export interface PresenceDotProps {
  status?: string
  size?: number
  /** Placed in a line of text instead of on an edge. */
  inline?: boolean
  label?: string
  className?: string
}

export function PresenceDot({ status = 'online', size = 10, inline = false, label, className }: PresenceDotProps) {
  const text = useUiText()
  const known = knownStatus(status)
  const name = label ?? text(`identity.status.${known}`)
  return (
    <span
      className={joinClassNames(inline ? 'qv-presence-inline' : 'qv-presence', `qv-presence--${known}`, className)}
      style={inline ? undefined : { padding: cutRing(size) }}
      data-label={inline ? name : undefined}
    >
      <svg width={size} height={size} viewBox={`0 0 ${size} ${size}`} role="img" aria-label={name}>
        {presenceGlyph(known, size)}
      </svg>
    </span>
  )
}

/**
 * The status in words, at the beginning of a line about a person. Shown only to people who have turned it on; all
 * others see the dot on the picture.
 */
export function PresenceLabel({ status }: { status: string | null | undefined }) {
  const text = useUiText()
  if (!status) return null
  const label = text(`identity.status.${knownStatus(status)}`)
  return <span className="qv-presence-label" data-label={label} aria-hidden="true" />
}
