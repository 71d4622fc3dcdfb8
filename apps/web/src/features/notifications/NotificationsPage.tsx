/*
 * Shows the notification center as a page of its own, where a request to close has no effect.
 */
import { useTranslation } from 'react-i18next'
import { NotificationCenter } from './NotificationCenter'

const stay = () => {}

export function NotificationsPage() {
  const { t } = useTranslation('notifications')
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('title')}>
      <NotificationCenter variant="page" onClose={stay} />
    </main>
  )
}
