import type { NotificationListTab } from '@kelva/contract/tables'
import { Button, EmptyState } from '@kelva/ui'
import { type ReactNode, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { flattenNotifications, useNotificationList } from '../../core/notifications/notifications'
import { formatShortAgo, useNow } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { NotificationSkeletons } from '../../shell/NotificationSkeletons'
import { LoadMore } from '../../shell/parts/LoadMore'
import { NotificationItem } from './NotificationItem'

interface NotificationListProps {
  tab: NotificationListTab
  isPage: boolean
  onClose: () => void
}

export function NotificationList({ tab, isPage, onClose }: NotificationListProps) {
  const { t } = useTranslation('notifications')
  const language = useLanguage()
  const now = useNow()
  const query = useNotificationList(tab)
  const notifications = useMemo(() => flattenNotifications(query.data), [query.data])

  function content(): ReactNode {
    if (query.isPending) return <NotificationSkeletons />
    if (notifications.length > 0) {
      return notifications.map((notification) => (
        <NotificationItem
          key={notification.id}
          notification={notification}
          time={formatShortAgo(notification.createdAt, now, language)}
          canSwipe={isPage}
          onClose={onClose}
        />
      ))
    }
    if (query.isError) {
      return (
        <EmptyState
          kind="server-error"
          size={110}
          headingLevel={isPage ? 2 : 3}
          title={t('errors.load')}
          description={null}
          action={
            <Button size="sm" variant="secondary" icon="refresh" onClick={() => void query.refetch()}>
              {t('errors.retry')}
            </Button>
          }
        />
      )
    }
    // There may be some on a page that has not been loaded yet.
    if (query.hasNextPage) return null
    return (
      <EmptyState kind="no-notifications" size={120} headingLevel={isPage ? 2 : 3} description={t(`empty.${tab}`)} />
    )
  }

  return (
    <div
      role="tabpanel"
      id={`nc-panel-${tab}`}
      aria-labelledby={`nc-tab-${tab}`}
      aria-busy={query.isPending}
      className="nc-list"
    >
      {content()}
      <LoadMore
        query={query}
        label={t('loadMore')}
        placeholder={<NotificationSkeletons count={2} />}
        className="nc-more"
      />
    </div>
  )
}
