import { Icon } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'

/** A link from a panel to the section with all entries. */
export function StaffPanelLink({ to, children }: { to: string; children: ReactNode }) {
  return (
    <Link to={to} className="qv-link staff-panel-link">
      {children}
      <Icon name="chevron-right" size={14} />
    </Link>
  )
}
