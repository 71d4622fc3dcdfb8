import type { DiscoveryCommunity } from '@kelva/contract/discovery'
import type { CommunityCategory } from '@kelva/contract/tables'
import { Button, Chip, CommunityCard, EmptyState, Skeleton } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useMyCommunities } from '../../core/communities/communities'
import { discoveryCardProps, joinDiscoveredCommunity } from '../../core/communities/discovery'
import { RulesScreeningModal } from '../../core/frame/shellModules'
import { useGatewayStore } from '../../core/realtime/store'
import { GuardedLinks } from '../../shell/parts/GuardedLinks'
import { useAction } from '../../shell/parts/useAction'
import { StepFrame } from './StepFrame'
import { useCommunitySuggestions } from './useCommunitySuggestions'

const SKELETONS = [0, 1, 2, 3]

/** Suggests communities and joins them on the spot. */
export function CommunitiesStepPanel({ children }: { children?: ReactNode }) {
  const { t } = useTranslation('discover')
  const [filter, setFilter] = useState<CommunityCategory | null>(null)
  const { categories, hasResults, isLoading, communities, retry } = useCommunitySuggestions(filter)
  const join = useJoining()
  return (
    <StepFrame
      width="wide"
      title={t('onboarding.title')}
      body={t(hasResults ? 'onboarding.byInterests' : 'onboarding.popular')}
    >
      {hasResults && categories.length > 1 && (
        <fieldset className="onb-filter" aria-label={t('onboarding.filter')}>
          <Chip selected={filter === null} onClick={() => setFilter(null)}>
            {t('all')}
          </Chip>
          {categories.map((category) => (
            <Chip
              key={category}
              selected={filter === category}
              onClick={() => setFilter(filter === category ? null : category)}
            >
              {t(`categories.${category}`)}
            </Chip>
          ))}
        </fieldset>
      )}
      {isLoading ? (
        <div className="onb-communities" aria-busy="true">
          {SKELETONS.map((key) => (
            <Skeleton key={key} h={220} r={14} />
          ))}
        </div>
      ) : communities.length > 0 ? (
        <ul className="onb-communities">
          {communities.map((community) => (
            <li key={community.id}>
              <CommunityCard
                {...discoveryCardProps(community)}
                joined={join.isJoined(community)}
                joining={join.joining === community.slug}
                onJoin={() => join.join(community)}
              />
            </li>
          ))}
        </ul>
      ) : (
        <EmptyState
          kind="no-communities"
          size={110}
          description={t('onboarding.none')}
          action={
            <Button variant="secondary" onClick={retry}>
              {t('retry')}
            </Button>
          }
        />
      )}
      {children}
      {join.screeningFor && (
        <GuardedLinks>
          <RulesScreeningModal communityId={join.screeningFor} onClose={join.endScreening} />
        </GuardedLinks>
      )}
    </StepFrame>
  )
}

function useJoining() {
  const { t } = useTranslation('discover')
  const { isBusy, run } = useAction()
  const [joinedHere, setJoinedHere] = useState<ReadonlySet<string>>(new Set())
  const [latest, setLatest] = useState<string | null>(null)
  const [screeningFor, setScreeningFor] = useState<string | null>(null)
  const live = useGatewayStore((state) => state.communities)
  // No gateway runs outside the signed-in frame, so the server is asked as well.
  const { data: mine } = useMyCommunities()

  const isJoined = ({ id }: DiscoveryCommunity) =>
    joinedHere.has(id) || id in live || (mine?.some((community) => community.id === id) ?? false)

  function join(community: DiscoveryCommunity) {
    if (isBusy || isJoined(community)) return
    setLatest(community.slug)
    void run(() => joinDiscoveredCommunity(community.slug), {
      done({ id, name, member }) {
        setJoinedHere((joined) => new Set(joined).add(id))
        if (!member.pending) return t('onboarding.joined', { name })
        setScreeningFor(id)
      },
    })
  }
  return { isJoined, joining: isBusy ? latest : null, join, screeningFor, endScreening: () => setScreeningFor(null) }
}
