import { Button, CommunityCard, EmptyState, Icon, SectionTitle } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'
import { useSessionStore } from '../../core/account/session'
import { communityEntrance } from '../../core/communities/lastPlace'
import { openModal } from '../../core/frame/shellStores'
import { hasPage } from '../../core/routes/pages'
import { partOfDay, useNow } from '../../core/texts/format'
import { MobileNavButtons } from '../../shell/MobileNavButtons'
import { useRailRows } from '../../shell/railRows'
import { VerifyEmailBanner } from './VerifyEmailBanner'
import './home.css'

/** Where the user lands: their communities with what is new in them, and the way to others. */
export function HomePage() {
  const { t } = useTranslation('home')
  const { t: common } = useTranslation('common')
  const navigate = useNavigate()
  const name = useSessionStore((session) => session.me?.displayName ?? '')
  const greeting = common(`greeting.${partOfDay(new Date(useNow()))}`)
  const communities = useRailRows().flatMap((row) => (row.kind === 'folder' ? row.view.items : [row.view]))

  const discoverLink = hasPage('/discover') && (
    <Link to="/discover" className="qv-btn qv-btn--secondary qv-btn--sm">
      <Icon name="discover" size={16} />
      {t('discover')}
    </Link>
  )
  return (
    <main className="qv-panel qv-panel--content qv-main home">
      <VerifyEmailBanner />
      <header className="home-head">
        <MobileNavButtons />
        <h1 className="qv-t-h1">{common('greeting.line', { greeting, name })}</h1>
      </header>
      {communities.length === 0 ? (
        <EmptyState
          kind="no-communities"
          action={
            <div className="home-actions">
              <Button icon="plus" onClick={() => openModal({ kind: 'create-community' })}>
                {t('addCommunity')}
              </Button>
              {discoverLink}
            </div>
          }
        />
      ) : (
        <section aria-labelledby="home-communities">
          <SectionTitle id="home-communities" title={t('communities')} action={discoverLink} />
          <div className="home-communities">
            {communities.map(({ community, unread, mentions, lastActivity }) => (
              <CommunityCard
                key={community.id}
                compact
                community={community}
                unread={unread}
                mentions={mentions}
                lastActivity={lastActivity}
                onOpen={({ id }) => navigate(communityEntrance(id))}
              />
            ))}
          </div>
        </section>
      )}
    </main>
  )
}
