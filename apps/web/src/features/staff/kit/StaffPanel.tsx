import { type ReactNode, useId } from 'react'
import './staffPanel.css'

interface StaffPanelProps {
  /** The heading's begins with it. */
  id?: string
  title: ReactNode
  description?: ReactNode
  /** Beside the heading. */
  actions?: ReactNode
  /** Of the heading, which names the panel. */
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
