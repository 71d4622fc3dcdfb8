/*
 * Lists the popular threads of a community as links, each with its parent channel, its activity
 * this week, its owner and its total message count. Everything shown comes from the loaded home
 * page, in the order given there, without a subscription to the gateway store.
 */
import { joinFacts } from '@kelva/shared/writingDirection'
import { Avatar, Icon } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { threadPath } from '../../../../core/communities/threadPath'
import { toBasicPersonView } from '../../../../core/realtime/views'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

export function PopularThreadsSection({ home, communityId }: HomeSectionProps) {
  const { t } = useTranslation('community')
  // An empty list makes the child false, and the frame then shows its empty text.
  return (
    <HomeSectionFrame title={t('home.popular')} emptyText={t('home.noPopular')}>
      {home.popular.length > 0 && (
        <div className="chome-list">
          {home.popular.map(({ thread, parent, owner, weekMessageCount, messageCount }) => {
            // A thread without a parent in the data still gets a link: thread 42 in community 9
            // leads to /c/9/42.
            const place = parent ? threadPath(communityId, parent.id, thread.id) : `/c/${communityId}/${thread.id}`
            // Stands beside the parent's name in the caption, or alone if there is no name.
            const activity = t('home.weekMessages', { count: weekMessageCount })
            return (
              <Link key={thread.id} to={place} className="chome-thread">
                <Icon name={parent?.type === 'FORUM' ? 'forum' : 'thread'} size={18} />
                <span className="chome-card-text">
                  <span className="qv-t-label qv-truncate">{thread.name}</span>
                  <span className="qv-t-caption qv-c-3 qv-truncate">
                    {joinFacts(parent?.name && `#${parent.name}`, activity)}
                  </span>
                </span>
                {owner && <Avatar person={toBasicPersonView(owner)} size={22} decorative />}
                <span className="qv-t-caption qv-c-3">{t('home.replies', { count: messageCount })}</span>
              </Link>
            )
          })}
        </div>
      )}
    </HomeSectionFrame>
  )
}
