/*
 * Fills the side part of the home page with two lists: what friends did lately, and the
 * communities the user visited last. Both come from the home data. Feed items pass a filter on
 * their kind before they are drawn, and the empty text depends on what is left after it. Rows and
 * buttons that lead to a page are offered only if that page exists.
 */
import type { HomeData } from '@kelva/contract/home'
import { CommunityCard, FeedRow, IconButton } from '@kelva/ui'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { summaryToCommunityView } from '../../core/communities/communities'
import { communityEntrance } from '../../core/communities/lastPlace'
import { toBasicPersonView } from '../../core/realtime/views'
import { hasPage } from '../../core/routes/pages'
import { formatShortAgo, useNow } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { FEED_ICONS, feedItemRoute } from './feed'
import { HomeFeedText } from './HomeFeedText'
import { HomeLink } from './HomeLink'
import { recentActivityLine } from './recentActivity'

/**
 * Used both to ask whether the page exists and to go there, so the two cannot drift apart.
 */
const NOTIFICATION_SETTINGS = '/settings/notifications'

/** The latest activities of friends, and the user's recent communities. */
export function HomeAside({ data: { feed: told, recentCommunities } }: { data: HomeData }) {
  const { t } = useTranslation('home')
  const navigate = useNavigate()
  const language = useLanguage()
  // One time for the whole feed, so that the ages of all rows are measured from the same moment.
  const now = useNow()
  // A newer server may send kinds for which this version has no text.
  const feed = told.filter(({ kind }) => Object.hasOwn(FEED_ICONS, kind))
  // Each id ties a heading to its section, and the first also names the feed's list. They are
  // generated, so they stay unique on the page.
  const [feedId, recentId] = [useId(), useId()]
  return (
    <>
      <section className="home-aside-part" aria-labelledby={feedId}>
        <div className="home-aside-head">
          <h2 id={feedId} className="qv-t-h3">
            {t('aside.feed')}
          </h2>
          {hasPage(NOTIFICATION_SETTINGS) && (
            <IconButton
              size="sm"
              icon="settings"
              label={t('aside.settings')}
              onClick={() => navigate(NOTIFICATION_SETTINGS)}
            />
          )}
        </div>
        {feed.length > 0 ? (
          <ul className="home-feed" aria-labelledby={feedId}>
            {feed.map((item) => {
              // An item may have no route, or one to a page that does not exist. In both cases
              // `onClick` stays undefined and the row only shows its text.
              const route = feedItemRoute(item)
              return (
                <li key={item.id}>
                  <FeedRow
                    person={item.actor && toBasicPersonView(item.actor)}
                    community={item.community && summaryToCommunityView(item.community)}
                    text={<HomeFeedText item={item} />}
                    time={formatShortAgo(item.at, now, language)}
                    icon={FEED_ICONS[item.kind] ?? 'activity'}
                    onClick={route && hasPage(route) ? () => navigate(route) : undefined}
                  />
                </li>
              )
            })}
          </ul>
        ) : (
          <p className="home-aside-empty">{t('aside.feedEmpty')}</p>
        )}
      </section>
      <section className="home-aside-part" aria-labelledby={recentId}>
        <div className="home-aside-head">
          <h2 id={recentId} className="qv-t-h3">
            {t('aside.recent')}
          </h2>
        </div>
        {recentCommunities.map((recent) => (
          <CommunityCard
            key={recent.community.id}
            compact
            community={summaryToCommunityView(recent.community)}
            lastActivity={recentActivityLine(recent, t)}
            unread={recent.unread}
            mentions={recent.mentionCount}
            onOpen={({ id }) => navigate(communityEntrance(id))}
          />
        ))}
        {recentCommunities.length === 0 && (
          <>
            <p className="home-aside-empty">{t('aside.recentEmpty')}</p>
            <HomeLink to="/discover" icon="discover">
              {t('suggested.discover')}
            </HomeLink>
          </>
        )}
      </section>
    </>
  )
}
