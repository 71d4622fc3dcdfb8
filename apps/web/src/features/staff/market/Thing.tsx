import type { ReactNode } from 'react'
import './staffMarket.css'

interface ThingProps {
  /** A picture or an icon. */
  mark?: ReactNode
  name: ReactNode
  sub?: ReactNode
}

/** The subject of a row. */
export const Thing = ({ mark, name, sub }: ThingProps) => (
  <span className="staff-thing">
    {mark}
    <span className="staff-thing-names">
      <span className="qv-t-label">{name}</span>
      {sub && <span className="qv-t-caption qv-c-3">{sub}</span>}
    </span>
  </span>
)
