import { Icon, Topbar } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { NotificationBell } from '../../shell/NotificationBell'
import { useMarketText } from './useMarketText'
import './marketSubpage.css'

interface MarketSubpageProps {
  icon: IconName
  title: string
  description?: string
  /** The page's accessible name, when the title does not say what it shows. */
  label?: string
  /** Shown before the bell. */
  actions?: ReactNode
  width?: 'reading' | 'wide'
  children: ReactNode
}

/** A page of the market with a way back to its home. */
export function MarketSubpage({
  icon,
  title,
  description,
  label = title,
  actions,
  width = 'reading',
  children,
}: MarketSubpageProps) {
  const { t } = useMarketText()
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={label}>
      <Topbar
        icon={icon}
        title={title}
        description={description}
        actions={
          <>
            {actions}
            <NotificationBell />
          </>
        }
      />
      <div className="eco-subpage">
        <div className={`eco-column eco-column--${width}`}>
          <Link to="/market" className="qv-link eco-back">
            <Icon name="back" size={16} />
            {t('earn.back')}
          </Link>
          {children}
        </div>
      </div>
    </main>
  )
}
