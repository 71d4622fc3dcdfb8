import type { ReactNode } from 'react'
import './railCell.css'

/** An entry of the rail over its caption. */
export const RailCell = ({ caption, children }: { caption: string; children: ReactNode }) => (
  <figure className="rail-cell">
    {children}
    <figcaption className="qv-t-caption qv-c-3">{caption}</figcaption>
  </figure>
)
