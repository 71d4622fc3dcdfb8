/*
 * Draws a community either as a full card with banner, counts and join button, or as a compact row
 * with its latest activity. The outer element decides how the whole surface opens and passes all
 * props on to one of two contents, each of which reads only those it needs. Nothing is stored
 * here: joining, unread state and mentions come from the caller, who gets the community back in
 * the callbacks.
 */
import { type ReactNode, useId } from 'react'
import { clickableRowProps } from '../../clickableRow'
import { usePluralText } from '../../counts'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { CommunityView } from '../../views'
import { Button } from '../Button/Button'
import { Chip } from '../Chip/Chip'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Count } from '../Count/Count'
import { Cover } from '../Cover/Cover'
import { Verified } from '../Verified/Verified'
import { CommunityStats } from './CommunityStats'
import '../Card/Card.css'
import './CommunityCard.css'

/**
 * One seed for all full cards, so generated banners do not differ by seed.
 */
const BANNER_SEED = 6

export interface CommunityCardProps {
  community: CommunityView
  description?: ReactNode
  tags?: readonly string[]
  /**
   * Changes the look and text of the button only. A press still calls onJoin, so the caller
   * decides what it means for a community already joined.
   */
  joined?: boolean
  joining?: boolean
  /** A row with what is new, in place of the full card. */
  compact?: boolean
  /**
   * Like unread and mentions, this is read by the compact row and ignored by the full card.
   */
  lastActivity?: ReactNode
  unread?: boolean
  mentions?: number
  /** Shows the hovered state. */
  hover?: boolean
  onOpen?: (community: CommunityView) => void
  onJoin?: (community: CommunityView) => void
  className?: string
}

/**
 * The compact row holds no controls of its own and can take the button role. The full card
 * contains a join button, which must not be nested in another button, so it is an article. Only
 * the full content renders the name with the id, which is why the label reference is left out for
 * the compact form.
 */
export function CommunityCard(props: CommunityCardProps) {
  const { community, compact = false, hover = false, onOpen, className } = props
  const nameId = useId()
  // Stays undefined without a handler, so the row helper can tell that there is nothing to open.
  const open = onOpen && (() => onOpen(community))
  return (
    <div
      className={joinClassNames(
        'qv-card',
        'qv-ccard',
        'is-interactive',
        compact && 'qv-ccard--compact',
        hover && 'is-hover',
        className,
      )}
      {...clickableRowProps(open, compact ? 'button' : 'article')}
      {...(open && !compact && { 'aria-labelledby': nameId })}
    >
      {compact ? <CompactContent {...props} /> : <FullContent {...props} nameId={nameId} />}
    </div>
  )
}

/**
 * Mentions win over the unread dot: with 3 mentions and unread set, only the count is drawn. With
 * 0 mentions the dot appears if unread is set.
 */
function CompactContent({ community, lastActivity, unread = false, mentions = 0 }: CommunityCardProps) {
  const text = useUiText()
  const pluralText = usePluralText()
  return (
    <>
      <CommunityIcon community={community} size={40} radius={12} />
      <div className="qv-ccard-text">
        <div className="qv-ccard-name">
          <span className="qv-t-label qv-truncate">{community.name}</span>
          {community.verified && <Verified size={14} />}
        </div>
        {lastActivity && <div className="qv-t-caption qv-c-3 qv-truncate">{lastActivity}</div>}
      </div>
      {mentions ? (
        <Count label={pluralText('cards.community.mentions', mentions)}>{mentions}</Count>
      ) : (
        unread && <span className="qv-ccard-dot" role="img" aria-label={text('cards.community.unread')} />
      )}
    </>
  )
}

/**
 * The tags serve as React keys and so must be unique within a card. Without onJoin the button is
 * still drawn, but a press does nothing.
 */
function FullContent({
  community,
  description,
  tags = [],
  joined = false,
  joining = false,
  onJoin,
  nameId,
}: CommunityCardProps & { nameId: string }) {
  const text = useUiText()
  return (
    <>
      <div className="qv-ccard-banner">
        <Cover image={community.banner} seed={BANNER_SEED} />
      </div>
      <div className="qv-ccard-icon">
        <CommunityIcon community={community} size={52} radius={15} />
      </div>
      <div className="qv-ccard-body">
        <div className="qv-ccard-name">
          <span id={nameId} className="qv-t-h3 qv-truncate">
            {community.name}
          </span>
          {community.verified && <Verified size={15} />}
        </div>
        {description && <p className="qv-ccard-desc qv-t-sm qv-c-2">{description}</p>}
        <CommunityStats community={community} texts="cards.community" />
        <div className="qv-ccard-foot">
          <div className="qv-ccard-tags">
            {tags.map((tag) => (
              <Chip key={tag} tag>
                {tag}
              </Chip>
            ))}
          </div>
          <Button
            size="sm"
            variant={joined ? 'secondary' : 'primary'}
            icon={joined ? 'check' : undefined}
            loading={joining}
            onClick={() => onJoin?.(community)}
          >
            {text(joined ? 'cards.community.joined' : 'cards.community.join')}
          </Button>
        </div>
      </div>
    </>
  )
}
