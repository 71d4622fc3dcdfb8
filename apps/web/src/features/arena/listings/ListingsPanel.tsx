import { ARENA_LISTING_TABS, type ArenaCatalog, type ArenaGame, type ArenaListingTab } from '@kelva/contract/arena'
import { Button, EmptyState, Skeleton, Tabs, Tooltip } from '@kelva/ui'
import { useId, useState } from 'react'
import { ArenaLoadError } from '../ArenaLoadError'
import { useArenaListings } from '../api'
import { useArenaText } from '../arenaText'
import { useEnterTeamRoom } from '../useEnterTeamRoom'
import { CreateListingModal } from './CreateListingModal'
import { ListingRow } from './ListingRow'
import './listings.css'

const PLACEHOLDERS = 3
const TABS = 'arena-listings'

interface ListingsPanelProps {
  catalog: ArenaCatalog
  /** The one that is chosen in the lobby. */
  game: ArenaGame | undefined
}

/** The teams that still look for players, with a button that opens each. */
export function ListingsPanel({ catalog, game }: ListingsPanelProps) {
  const { t } = useArenaText()
  const titleId = useId()
  const gameId = game?.id ?? null
  const [tab, setTab] = useState<ArenaListingTab>('all')
  const [tabGameId, setTabGameId] = useState(gameId)
  const [isCreating, setIsCreating] = useState(false)
  if (tabGameId !== gameId) {
    setTabGameId(gameId)
    setTab('all')
  }
  const { ok: mayTakePart, reason } = catalog.eligibility
  const query = useArenaListings(gameId, tab, mayTakePart)
  const hasOwn = query.data?.listings.some(({ mine }) => mine.owner)

  return (
    <section className="arena-listings" aria-labelledby={titleId}>
      <div className="arena-listings-head">
        <h2 id={titleId} className="qv-t-h2">
          {t('listings.title')}
        </h2>
        <Tooltip content={t('listings.hasOwn')} disabled={!hasOwn}>
          <Button
            size="sm"
            variant="secondary"
            icon="plus"
            disabled={!mayTakePart || !game}
            aria-disabled={hasOwn || undefined}
            onClick={() => !hasOwn && setIsCreating(true)}
          >
            {t('listings.open')}
          </Button>
        </Tooltip>
        <Tabs
          idPrefix={mayTakePart ? TABS : undefined}
          label={t('listings.tabsLabel')}
          items={ARENA_LISTING_TABS.map((value) => ({ value, label: t(`listings.tabs.${value}`) }))}
          value={tab}
          onValueChange={setTab}
        />
      </div>
      {isCreating && game && <CreateListingModal catalog={catalog} game={game} onClose={() => setIsCreating(false)} />}
      {mayTakePart ? (
        <div role="tabpanel" id={`${TABS}-panel-${tab}`} aria-labelledby={`${TABS}-tab-${tab}`}>
          <Listings query={query} catalog={catalog} />
        </div>
      ) : (
        <EmptyState
          kind="no-search-results"
          size={120}
          headingLevel={3}
          title={t('listings.hidden')}
          description={reason && t(`blocked.${reason}`)}
        />
      )}
    </section>
  )
}

interface ListingsProps {
  query: ReturnType<typeof useArenaListings>
  catalog: ArenaCatalog
}

function Listings({ query: { data, isError, refetch }, catalog }: ListingsProps) {
  const { t } = useArenaText()
  const enterTeamRoom = useEnterTeamRoom()
  if (!data && isError) return <ArenaLoadError onRetry={refetch} />
  if (!data) {
    return (
      <div className="arena-listing-list" aria-busy="true">
        {Array.from({ length: PLACEHOLDERS }, (_, index) => (
          <Skeleton key={index} h={92} r="var(--radius-lg)" />
        ))}
      </div>
    )
  }
  if (data.listings.length === 0) {
    return (
      <EmptyState
        kind="no-search-results"
        size={120}
        headingLevel={3}
        title={t('listings.empty')}
        description={t('listings.emptyBody')}
      />
    )
  }
  return (
    <ul className="arena-listing-list">
      {data.listings.map((listing) => (
        <li key={listing.id}>
          <ListingRow
            listing={listing}
            game={catalog.games.find(({ id }) => id === listing.gameId)}
            onRoom={enterTeamRoom}
          />
        </li>
      ))}
    </ul>
  )
}
