/*
 * Wraps content in a card section that is labelled by its own heading.
 */
import { joinClassNames } from '@kelva/ui'
import type { ReactNode } from 'react'
import '@kelva/ui/components/Card/Card.css'
import './parts.css'

interface ModerationPanelProps {
  id: string
  title: ReactNode
  actions?: ReactNode
  children: ReactNode
  className?: string
}

/** One titled block of a case. */
export function ModerationPanel({ id, title, actions, children, className }: ModerationPanelProps) {
  // The heading's id is derived from `id`, so `id` must be unique on the page. `tabIndex` -1 lets
  // code focus the heading without adding it to the tab order.
  return (
    <section id={id} aria-labelledby={`${id}-title`} className={joinClassNames('mod-panel qv-card', className)}>
      <div className="mod-panel-head">
        <h3 id={`${id}-title`} tabIndex={-1} className="qv-t-h3">
          {title}
        </h3>
        {actions}
      </div>
      {children}
    </section>
  )
}
