import type { ProfileConnection, UserProfile } from '@kelva/contract/profiles'
import type { Snowflake } from '@kelva/contract/records'
import {
  AvatarStack,
  Chip,
  CommunityIcon,
  connectionIcon,
  ForeignLink,
  Icon,
  type LightboxItem,
  useConnectionLabel,
  webLink,
} from '@kelva/ui'
import { type ReactNode, useMemo } from 'react'
import { interestName } from '../../../core/people/interests'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { usePlatformConfig } from '../../../core/server/platformConfig'
import { formatMonthYear } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { ProfileTrustCard } from '../../arena'
import { inOrder } from '../inOrder'
import { toMutualCommunityView } from '../useProfileCard'
import { GalleryPreview } from './Gallery'
import { RightNow } from './RightNow'
import { shownMembership } from './sharedPlaces'
import type { PagePerson } from './usePagePerson'

const SHOWN_FRIENDS = 5
const SHOWN_COMMUNITIES = 3

interface OverviewTabProps {
  profile: UserProfile
  person: PagePerson
  /** The community in which the reader met the person. */
  openedFrom: Snowflake | null
  pictures: readonly LightboxItem[]
  onOpenPicture: (index: number) => void
  onShowGallery: () => void
}

export function OverviewTab({ profile, person, openedFrom, pictures, onOpenPicture, onShowGallery }: OverviewTabProps) {
  const { isSelf } = person
  const hasArena = usePlatformConfig(({ features }) => features.arena)
  return (
    <div className="prof-columns">
      <div className="prof-column">
        <About profile={profile} person={person} openedFrom={openedFrom} />
        {profile.connections.length > 0 && <ConnectionsCard connections={profile.connections} />}
        {isSelf && hasArena && <ProfileTrustCard />}
      </div>
      <div className="prof-column">
        <RightNow person={person} />
        <GalleryPreview pictures={pictures} isSelf={isSelf} onOpen={onOpenPicture} onShowAll={onShowGallery} />
        {!isSelf && <MutualCards profile={profile} />}
      </div>
    </div>
  )
}

interface CardProps {
  title: ReactNode
  count?: number
  children: ReactNode
}

const Card = ({ title, count, children }: CardProps) => (
  <section className="prof-card">
    <h2 className="qv-t-h3">
      {title}
      {count !== undefined && <span className="qv-c-3"> {count}</span>}
    </h2>
    {children}
  </section>
)

function About({ profile, person, openedFrom }: Pick<OverviewTabProps, 'profile' | 'person' | 'openedFrom'>) {
  const { t } = useI18nNamespace('social')
  const language = useLanguage()
  const me = useGatewayStore((state) => state.me)
  const communityOrder = useGatewayStore((state) => state.communityOrder)
  const communities = useGatewayStore((state) => state.communities)
  const membership = useMemo(
    () => shownMembership(profile, openedFrom, { me, communityOrder, communities }),
    [profile, openedFrom, me, communityOrder, communities],
  )
  const emptyText = t(person.isSelf ? 'profile.bioEmptySelf' : 'profile.bioEmpty')
  return (
    <Card title={t('profile.about')}>
      {person.isDeactivated ? (
        <p className="prof-bio">{t('profile.deactivatedBody')}</p>
      ) : (
        <p className={profile.bio ? 'prof-bio' : 'prof-bio qv-c-3'}>{profile.bio || emptyText}</p>
      )}
      {profile.tags.length > 0 && (
        <div className="prof-chips">
          {profile.tags.map((tag) => (
            <Chip key={tag} tag>
              {interestName(tag, t)}
            </Chip>
          ))}
        </div>
      )}
      <hr className="qv-hr" />
      <p className="prof-fact">
        <Icon name="sparkle" size={16} />
        {t('profile.memberSince', { date: formatMonthYear(profile.createdAt, language) })}
      </p>
      {membership && (
        <p className="prof-fact">
          <CommunityIcon community={toMutualCommunityView(membership.community)} size={16} radius={5} />
          {t('profile.communityMemberSince', {
            community: membership.community.name,
            date: formatMonthYear(membership.joinedAt, language),
          })}
        </p>
      )}
    </Card>
  )
}

function ConnectionsCard({ connections }: { connections: readonly ProfileConnection[] }) {
  const { t } = useI18nNamespace('social')
  const serviceName = useConnectionLabel()
  return (
    <Card title={t('profile.connections')}>
      <ul className="prof-connections">
        {connections.map(({ provider, handle, url, verified }) => {
          const service = serviceName(provider)
          const link = webLink(url)
          const row = (
            <>
              <Icon name={connectionIcon(provider)} size={20} />
              <span className="prof-connection-text">
                <span className="qv-t-label qv-truncate">{handle}</span>
                <span className="qv-t-caption qv-c-3">
                  {verified ? service : `${service} · ${t('profile.unverified')}`}
                </span>
              </span>
            </>
          )
          return (
            <li key={provider}>
              {link ? (
                <ForeignLink href={link} aria-label={t('profile.openConnection', { service, handle })}>
                  {row}
                  <Icon name="external" size={16} />
                </ForeignLink>
              ) : (
                <div>{row}</div>
              )}
            </li>
          )
        })}
      </ul>
    </Card>
  )
}

function MutualCards({ profile }: { profile: UserProfile }) {
  const { t } = useI18nNamespace('social')
  const order = useGatewayStore((state) => state.communityOrder)
  const communities = useMemo(() => inOrder(profile.mutualCommunities, order), [profile, order])
  const nothing = <p className="qv-t-sm qv-c-3">{t('profile.noneShared')}</p>
  return (
    <div className="prof-mutual-cards">
      <Card title={t('profile.mutualFriends')} count={profile.mutualFriendsCount}>
        {profile.mutualFriends.length > 0 ? (
          <AvatarStack
            people={profile.mutualFriends.map((user) => toBasicPersonView(user))}
            size={32}
            max={SHOWN_FRIENDS}
          />
        ) : (
          nothing
        )}
      </Card>
      <Card title={t('profile.mutualCommunities')} count={communities.length}>
        {communities.length > 0 ? (
          <div className="prof-mutual-communities">
            {communities.slice(0, SHOWN_COMMUNITIES).map((community) => (
              <CommunityIcon key={community.id} community={toMutualCommunityView(community)} size={32} radius={10} />
            ))}
            <span className="qv-t-sm qv-c-2 qv-truncate">{communities.map(({ name }) => name).join(', ')}</span>
          </div>
        ) : (
          nothing
        )}
      </Card>
    </div>
  )
}
