import { Icon, type IconName } from '@kelva/ui'
import { type ReactNode, useId } from 'react'
import './sections.css'

interface CardSectionProps {
  icon: IconName
  title: string
  /** How many there are. */
  count?: number
  action?: ReactNode
  children: ReactNode
}

/** A part of the card's dialog under its heading. */
export function CardSection({ icon, title, count, action, children }: CardSectionProps) {
  const id = useId()
  return (
    <section className="board-section" aria-labelledby={id}>
      <div className="board-section-head">
        <Icon name={icon} size={16} />
        <h4 id={id} className="qv-t-h3">
          {title}
        </h4>
        {count !== undefined && <span className="qv-t-sm qv-c-3">{count}</span>}
        {action}
      </div>
      {children}
    </section>
  )
}
