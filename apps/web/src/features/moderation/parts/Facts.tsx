import type { ReactNode } from 'react'
import './parts.css'

/** What is known of something, each fact under its name. Those without a value are left out. */
export function Facts({ facts }: { facts: readonly (readonly [label: string, value: ReactNode])[] }) {
  return (
    <dl className="mod-facts qv-t-sm">
      {facts
        .filter(([, value]) => value !== undefined && value !== null && value !== false)
        .map(([label, value]) => (
          <div key={label}>
            <dt className="qv-c-3">{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
    </dl>
  )
}
