/*
 * Renders pairs of label and value as a description list.
 */
import type { ReactNode } from 'react'
import './parts.css'

export interface FactsProps {
  facts: readonly (readonly [label: string, value: ReactNode])[]
}

/** Details with their names. Those without a value are left out. */
export function Facts({ facts }: FactsProps) {
  // Zero and an empty string pass the filter and are shown. The label is also the React key, so
  // labels must differ within one list.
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
