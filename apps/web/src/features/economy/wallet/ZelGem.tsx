import { joinClassNames } from '@kelva/ui'
import { type CSSProperties, useId } from 'react'
import './wallet.css'

interface ZelGemProps {
  size?: number
  /** Without it the gem is decoration beside an amount. */
  label?: string
  className?: string
  style?: CSSProperties
}

/** The symbol of the platform's points. */
export function ZelGem({ size = 16, label, className, style }: ZelGemProps) {
  // Each gem needs its own gradient: a shared one disappears when the first gem is hidden.
  const gradient = useId()
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      className={joinClassNames('qv-zel-gem', className)}
      style={style}
      focusable="false"
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={label ? undefined : true}
    >
      <linearGradient id={gradient} x1="0.2" y1="0" x2="0.8" y2="1">
        <stop offset="0" stopColor="var(--kelva-violet)" />
        <stop offset="0.6" stopColor="var(--kelva-electric-blue)" />
        <stop offset="1" stopColor="var(--kelva-cyan)" />
      </linearGradient>
      <path
        d="M12 1.5c4.9 3.1 7.25 6.7 7.25 10.5S16.9 19.4 12 22.5C7.1 19.4 4.75 15.8 4.75 12S7.1 4.6 12 1.5Z"
        fill={`url(#${gradient})`}
      />
      <path d="M12 1.5C7.1 4.6 4.75 8.2 4.75 12h4.75L12 8.25Z" fill="var(--kelva-white)" opacity="0.22" />
      <path d="M12 8.25 14.5 12 12 15.75 9.5 12Z" fill="var(--kelva-white)" opacity="0.85" />
    </svg>
  )
}
