import { type ReactNode, useId } from 'react'
import './staffBlock.css'

interface StaffBlockProps {
  title: ReactNode
  /** The id of the heading, if something else refers to it too. */
  titleId?: string
  lead?: ReactNode
  actions?: ReactNode
  children?: ReactNode
}

/** A part of a page with its heading. */
export function StaffBlock({ title, titleId, lead, actions, children }: StaffBlockProps) {
  const ownId = useId()
  const id = titleId ?? ownId
  return (
    <section aria-labelledby={id} className="staff-block">
      <div className="staff-block-head">
        <div className="staff-block-text">
          <h2 id={id} className="qv-t-h3">
            {title}
          </h2>
          {lead && <p className="qv-t-sm qv-c-3">{lead}</p>}
        </div>
        {actions && <div className="staff-cell">{actions}</div>}
      </div>
      {children}
    </section>
  )
}
