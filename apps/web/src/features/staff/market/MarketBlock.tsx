import type { ReactNode } from 'react'
import './staffMarket.css'

interface MarketBlockProps {
  title: ReactNode
  titleId: string
  lead?: ReactNode
  actions?: ReactNode
  children?: ReactNode
}

/** One list of the market's section under its heading. */
export function MarketBlock({ title, titleId, lead, actions, children }: MarketBlockProps) {
  return (
    <section aria-labelledby={titleId} className="staff-market-block">
      <div className="staff-market-head">
        <h2 id={titleId} className="qv-t-h3">
          {title}
        </h2>
        {actions && <div className="staff-cell">{actions}</div>}
      </div>
      {lead && <p className="qv-t-sm qv-c-3 staff-market-lead">{lead}</p>}
      {children}
    </section>
  )
}
