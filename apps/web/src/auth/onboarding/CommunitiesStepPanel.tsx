import type { DiscoveryCommunity } from '@kelva/contract/discovery'
import type { CommunityCategory } from '@kelva/contract/tables'
import { Button, Chip, CommunityCard, EmptyState, Skeleton, useToast } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useMyCommunities } from '../../core/communities/communities'
import { discoveryCardProps, joinDiscoveredCommunity } from '../../core/communities/discovery'
import { RulesScreeningModal } from '../../core/frame/shellModules'
import { useGatewayStore } from '../../core/realtime/store'
import { useApiErrorText } from '../../core/server/errorTexts'
import { GuardedLinks } from '../../shell/parts/GuardedLinks'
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
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const [joinedHere, setJoinedHere] = useState<ReadonlySet<string>>(new Set())
  const [joining, setJoining] = useState<string | null>(null)
  const [screeningFor, setScreeningFor] = useState<string | null>(null)
  const live = useGatewayStore((state) => state.communities)
  // No gateway runs outside the signed-in frame, so the server is asked as well.
  const { data: mine } = useMyCommunities()

  const isJoined = ({ id }: DiscoveryCommunity) =>
    joinedHere.has(id) || id in live || (mine?.some((community) => community.id === id) ?? false)

  async function join(community: DiscoveryCommunity) {
    if (joining !== null || isJoined(community)) return
    setJoining(community.slug)
    try {
      const { id, name, member } = await joinDiscoveredCommunity(community.slug)
      setJoinedHere((joined) => new Set(joined).add(id))
      if (member.pending) setScreeningFor(id)
      else toast({ tone: 'success', title: t('onboarding.joined', { name }), id: 'onb-join' })
    } catch (failure) {
      toast({ tone: 'error', title: errorText(failure) })
    } finally {
      setJoining(null)
    }
  }
  return { isJoined, joining, join, screeningFor, endScreening: () => setScreeningFor(null) }
}
