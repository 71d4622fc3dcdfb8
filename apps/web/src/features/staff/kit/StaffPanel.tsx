import { type ReactNode, useId } from 'react'
import './staffPanel.css'

interface StaffPanelProps {
  /** The id of the panel; the heading's id begins with it. */
  id?: string
  title: ReactNode
  description?: ReactNode
  /** Shown beside the heading. */
  actions?: ReactNode
  /** The id of the heading, which names the panel. */
  titleId?: string
  testId?: string
  children: ReactNode
}

/** A card with a heading, one of several on a page. */
export function StaffPanel({ id, title, description, actions, titleId, testId, children }: StaffPanelProps) {
  const ownId = useId()
  const labelId = titleId ?? `${id ?? ownId}-title`
  return (
    <section id={id} className="staff-card" aria-labelledby={labelId} data-testid={testId}>
      <div className="staff-card-heading">
        <h2 id={labelId} className="qv-t-h3">
          {title}
        </h2>
        {actions}
        {description && <p className="qv-t-sm qv-c-3">{description}</p>}
      </div>
      {children}
    </section>
  )
}
