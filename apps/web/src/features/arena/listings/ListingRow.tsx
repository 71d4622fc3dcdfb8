import type { ArenaGame, ArenaListing } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { AvatarStack, Badge, Chip, joinClassNames } from '@kelva/ui'
import { useId } from 'react'
import { useNow } from '../../../core/texts/format'
import { recordRow } from '../../../shell/parts/recordRow'
import { useArenaText } from '../arenaText'
import { useArenaPeople } from '../useArenaPeople'
import { OwnerActions } from './OwnerActions'
import { rankBounds } from './rankBounds'
import { VisitorActions } from './VisitorActions'
import './listings.css'

const MAX_FACES = 4

export interface ListingRowProps {
  listing: ArenaListing
  /** Missing while the catalog does not have it. */
  game: ArenaGame | undefined
  onRoom: (sessionId: Snowflake) => void
}

/** One team that looks for players, with what its owner or a visitor can do about it. */
export const ListingRow = recordRow(function ListingRow({ listing, game, onRoom }: ListingRowProps) {
  const { t, mode, roleName } = useArenaText()
  const titleId = useId()
  const people = useArenaPeople(listing.members)
  const { description, neededRoleIds, avgTrust, mine } = listing
  return (
    <article
      className={joinClassNames('qv-card', 'arena-listing', mine.owner && 'arena-listing--own')}
      aria-labelledby={titleId}
    >
      <AvatarStack people={people} size={28} max={MAX_FACES} />
      <div className="arena-listing-text">
        <div className="arena-listing-title">
          {mine.owner && <Badge tone="accent">{t('listings.yours')}</Badge>}
          <h3 id={titleId} className="qv-t-label">
            {description || t('listings.fallbackTitle', { game: game?.name ?? '', mode: mode(listing.mode) })}
          </h3>
        </div>
        <ListingFacts listing={listing} game={game} />
        <div className="arena-listing-tags">
          {neededRoleIds.length === 0 && <Chip tag>{t('listings.anyRole')}</Chip>}
          {neededRoleIds.map((id) => (
            <Chip key={id} tag>
              {t('listings.wanted', { role: roleName(game, id) })}
            </Chip>
          ))}
          {avgTrust !== null && (
            <Badge tone="outline" icon="shield" title={t('listings.avgTrustLabel')}>
              {t('listings.avgTrust', { score: avgTrust })}
            </Badge>
          )}
        </div>
      </div>
      <div className="arena-listing-actions">
        {mine.owner ? (
          <OwnerActions listing={listing} onRoom={onRoom} />
        ) : (
          <VisitorActions listing={listing} onRoom={onRoom} />
        )}
      </div>
    </article>
  )
})

function ListingFacts({ listing, game }: Pick<ListingRowProps, 'listing' | 'game'>) {
  const { t, mode, rankName, inTime } = useArenaText()
  const now = useNow()
  const { slotsFilled: filled, slotsTotal: total, community, language } = listing
  const ranks = rankBounds(listing, game)?.map((rank) => rankName(game, rank) ?? '')
  const facts = [
    ranks?.join(' – ') ?? t('listings.rankAny'),
    listing.status === 'FULL' ? t('listings.full') : t('listings.people', { filled, total }),
    listing.micRequired && t('listings.micShort'),
    community
      ? t('listings.community', { name: community.name })
      : t('listings.modeShort', { mode: mode(listing.mode) }),
    language !== 'any' && t(`listings.lang.${language}`),
    t('listings.closes', { time: inTime(listing.expiresAt, now) }),
  ]
  return (
    <p className="qv-t-sm qv-c-3" title={t('listings.slotsLabel', { filled, total })}>
      {facts.filter(Boolean).join(' · ')}
    </p>
  )
}
