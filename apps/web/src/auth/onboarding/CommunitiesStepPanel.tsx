/*
 * Shows suggested communities as cards that can be filtered by category and joined without leaving
 * the page. The chosen category goes into the suggestions hook, whose answer decides between
 * placeholders, cards and an empty state with a retry button. A card joins its community itself
 * and reports back only if the rules still have to be accepted. The panel keeps those ids in a
 * queue and opens one rules dialog at a time for the first of them. Whatever is passed as children
 * stands below the list in each of these states.
 */
import type { DiscoveryCommunity } from '@kelva/contract/discovery'
import type { Snowflake } from '@kelva/contract/records'
import type { CommunityCategory } from '@kelva/contract/tables'
import { Button, Chip, CommunityCard, EmptyState, Skeleton } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useMyCommunities } from '../../core/communities/communities'
import { discoveryCardProps, joinDiscoveredCommunity } from '../../core/communities/discovery'
import { RulesScreeningModal } from '../../core/frame/shellModules'
import { useGatewayStore } from '../../core/realtime/store'
import { GuardedLinks } from '../../shell/parts/GuardedLinks'
import { recordRow } from '../../shell/parts/recordRow'
import { useAction } from '../../shell/parts/useAction'
import { StepFrame } from './StepFrame'
import { useCommunitySuggestions } from './useCommunitySuggestions'

/**
 * Only keys for the four placeholder cards shown while the suggestions load.
 */
const SKELETONS = [0, 1, 2, 3]

/** Suggests communities and joins them on the spot. */
export function CommunitiesStepPanel({ children }: { children?: ReactNode }) {
  const { t } = useTranslation('discover')
  // Null means no filter, which is what the chip for all sets. Pressing the selected category
  // again also returns to null.
  const [filter, setFilter] = useState<CommunityCategory | null>(null)
  const { categories, hasResults, isLoading, communities, retry } = useCommunitySuggestions(filter)
  /** Communities just joined that want their rules accepted first, one after the other. */
  const [screenings, setScreenings] = useState<readonly Snowflake[]>([])
  const live = useGatewayStore((state) => state.communities)
  // No gateway runs outside the signed-in frame, so the server is asked as well.
  const { data: mine } = useMyCommunities()
  // Either source is enough. Until the server's list has arrived, mine is undefined and the
  // fallback to false leaves the decision to the live store.
  const isJoined = ({ id }: DiscoveryCommunity) => id in live || (mine?.some((joined) => joined.id === id) ?? false)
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
            <Suggestion
              key={community.id}
              community={community}
              isJoined={isJoined(community)}
              onScreening={(id) => setScreenings((ids) => [...ids, id])}
            />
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
      {screenings[0] && (
        <GuardedLinks>
          <RulesScreeningModal
            key={screenings[0]}
            communityId={screenings[0]}
            onClose={() => setScreenings((ids) => ids.slice(1))}
          />
        </GuardedLinks>
      )}
    </StepFrame>
  )
}

interface SuggestionProps {
  community: DiscoveryCommunity
  isJoined: boolean
  /**
   * Appends the id to the panel's queue. Joining A and then B gives [A, B] with the dialog for A
   * open; closing it leaves [B], and the changed key mounts a fresh dialog for B.
   */
  onScreening: (communityId: Snowflake) => void
}

const Suggestion = recordRow(function Suggestion({ community, isJoined, onScreening }: SuggestionProps) {
  const { t } = useTranslation('discover')
  const { isBusy, run } = useAction()
  // The card calls this only while the community does not count as joined, so a press on a joined
  // card sends nothing.
  const join = () =>
    run(() => joinDiscoveredCommunity(community.slug), {
      // A full member gets a text that names the community. A pending one gets no such text, since
      // the rules dialog has to come first, and returns nothing.
      done({ id, name, member }) {
        if (!member.pending) return t('onboarding.joined', { name })
        onScreening(id)
      },
    })
  return (
    <li>
      <CommunityCard
        {...discoveryCardProps(community)}
        joined={isJoined}
        joining={isBusy}
        onJoin={() => !isJoined && void join()}
      />
    </li>
  )
}, 'li')
