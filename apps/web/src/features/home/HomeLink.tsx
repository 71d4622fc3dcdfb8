import { Icon, type IconName, joinClassNames } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { hasPage } from '../../core/routes/pages'

interface HomeLinkProps {
  to: string
  /** Turns the link into a button; without an icon it is a plain link beside a heading. */
  icon?: IconName
  primary?: boolean
  children: ReactNode
}

/** A link to another page, if this build has that page. */
export function HomeLink({ to, icon, primary = false, children }: HomeLinkProps) {
  if (!hasPage(to)) return null
  const look = primary ? 'qv-btn--primary' : joinClassNames('qv-btn--sm', icon ? 'qv-btn--secondary' : 'qv-btn--ghost')
  return (
    <Link to={to} className={`qv-btn ${look}`}>
      {icon && <Icon name={icon} size={primary ? 18 : 16} />}
      {children}
      {!icon && <Icon name="chevron-right" size={16} />}
    </Link>
  )
}
