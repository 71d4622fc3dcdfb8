import { NOTIFICATION_TABS, type NotificationListTab } from '@kelva/contract/tables'
import { Button, IconButton, joinClassNames, Keycap, Tabs, useBreakpoint } from '@kelva/ui'
import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'
import { useGatewayStore } from '../../core/realtime/store'
import { NO_UNREAD } from '../../core/realtime/unreadNotifications'
import { hasPage } from '../../core/routes/pages'
import { MobileNavButtons } from '../../shell/MobileNavButtons'
import { NotificationPermissionBanner } from '../../shell/NotificationPermissionBanner'
import { NotificationList } from './NotificationList'
import { useReadActions } from './useReadActions'
import './notificationCenter.css'

const INBOX_KEYS = [PRIMARY_KEY, 'I']

interface NotificationCenterProps {
  variant?: 'popover' | 'page'
  /** Called before another page opens. */
  onClose: () => void
}

/** The user's notifications in five tabs, each with a link to its subject. */
export function NotificationCenter({ variant = 'popover', onClose }: NotificationCenterProps) {
  const { t } = useTranslation('notifications')
  const navigate = useNavigate()
  const [tab, setTab] = useState<NotificationListTab>('all')
  const unread = useUnreadCounts()
  const { markAllRead } = useReadActions()
  const isPage = variant === 'page'
  const isPhone = useBreakpoint() === 'mobile'
  const Heading = isPage ? 'h1' : 'h2'

  function readTab() {
    // The pressed button disappears with the last unread notification, so its tab gets the focus.
    document.getElementById(`nc-tab-${tab}`)?.focus()
    void markAllRead(tab)
  }

  function openSettings() {
    onClose()
    void navigate('/settings/notifications')
  }

  return (
    <div className={joinClassNames('nc', isPage && 'nc--page')}>
      <header className="nc-head">
        {isPage && <MobileNavButtons />}
        <Heading className={isPage ? 'qv-t-h2' : 'qv-t-h3'}>{t('title')}</Heading>
        {isPhone ? (
          <IconButton icon="check" label={t('markAllRead')} disabled={unread[tab] === 0} onClick={readTab} />
        ) : (
          <Button variant="ghost" size="sm" icon="check" disabled={unread[tab] === 0} onClick={readTab}>
            {t('markAllRead')}
          </Button>
        )}
        {hasPage('/settings/notifications') && (
          <IconButton icon="settings" label={t('settingsLink')} onClick={openSettings} />
        )}
      </header>
      <div className="nc-permission">
        <NotificationPermissionBanner always />
      </div>
      <div className="nc-tabs">
        <Tabs
          idPrefix="nc"
          label={t('title')}
          value={tab}
          onValueChange={setTab}
          items={NOTIFICATION_TABS.map((value) => ({ value, label: t(`tabs.${value}`), count: unread[value] }))}
        />
      </div>
      <NotificationList key={tab} tab={tab} isPage={isPage} onClose={onClose} />
      {hasPage('/inbox') && (
        <footer className="nc-foot">
          <Link to="/inbox" className="qv-link" onClick={onClose}>
            {t('openInbox')}
          </Link>
          <Keycap keys={INBOX_KEYS} />
        </footer>
      )}
    </div>
  )
}

/** The number of each tab. Until the server has sent them separately, only the sum is known. */
function useUnreadCounts() {
  const counts = useGatewayStore((state) => state.unreadNotifications)
  return counts.isByTab ? counts : { ...NO_UNREAD, all: counts.all }
}
