/*
 * Puts a level-two heading, an optional smaller line and an optional action into one row; without
 * `sub` no span is rendered for it.
 */
import type { ReactNode } from 'react'
import './SectionTitle.css'

export interface SectionTitleProps {
  title: ReactNode
  sub?: ReactNode
  action?: ReactNode
  /** The heading's element id. */
  id?: string
}

export const SectionTitle = ({ title, sub, action, id }: SectionTitleProps) => (
  <div className="qv-section-title">
    <h2 id={id} className="qv-t-h2">
      {title}
    </h2>
    {sub && <span className="qv-t-sm qv-c-3">{sub}</span>}
    {action}
  </div>
)
