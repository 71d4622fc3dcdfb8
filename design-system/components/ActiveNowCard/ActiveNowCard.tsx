/*
 * Shows one person with what they are doing and a button to join in. `kind` picks the defaults for
 * icon, button text and colour, and also decides the live badge and the status on the avatar. The
 * card as a whole opens through clickableRowProps, which ignores clicks from controls inside it,
 * so the button can act on its own.
 */
import { type ReactNode, useId } from 'react'
import { clickableRowProps } from '../../clickableRow'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { ImageRef, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { AvatarStack } from '../AvatarStack/AvatarStack'
import { Badge } from '../Badge/Badge'
import { Button } from '../Button/Button'
import { Cover } from '../Cover/Cover'
import { Icon } from '../Icon/Icon'
import '../Card/Card.css'
import './ActiveNowCard.css'

const SHOWN_PEOPLE = 3

export type ActiveNowKind = 'voice' | 'stream' | 'playing' | 'event' | 'listening'

/**
 * Typed as a full Record, so a new kind does not compile until it has an icon.
 */
export const ACTIVE_NOW_ICONS: Record<ActiveNowKind, IconName> = {
  voice: 'voice-channel',
  stream: 'stream',
  playing: 'gamepad',
  event: 'stage',
  listening: 'music',
}

export interface ActiveNowCardProps {
  person: PersonView
  kind?: ActiveNowKind
  title: ReactNode
  where?: ReactNode
  /**
   * Without a cover the whole media block is left out, and the live badge with it.
   */
  cover?: ImageRef | null
  /** Who else is there. */
  others?: readonly PersonView[]
  /** The button's text in place of the kind's own; an empty one leaves the button out. */
  cta?: string
  /**
   * Called by the button alone; the click does not count as one on the card.
   */
  onAction?: () => void
  /**
   * Without it the card gets no tab stop and no handlers, and is not labelled by the person's
   * name.
   */
  onOpen?: () => void
  /**
   * The default is looked up by `kind`, which therefore has to stand before `icon` in the
   * destructured parameters.
   */
  icon?: IconName
  className?: string
}

/** Somebody, or an event, to join right now. */
export function ActiveNowCard({
  person,
  kind = 'voice',
  title,
  where,
  cover,
  others = [],
  cta,
  onAction,
  onOpen,
  icon = ACTIVE_NOW_ICONS[kind],
  className,
}: ActiveNowCardProps) {
  const text = useUiText()
  const nameId = useId()
  // `??` and not `||`: an empty `cta` has to survive as empty, since that is what removes the
  // button below. Only null or undefined falls back to the text of the kind.
  const action = cta ?? text(`cards.now.cta.${kind}`)
  // Only these two kinds can carry the live badge.
  const isBroadcast = kind === 'stream' || kind === 'event'
  return (
    <article
      className={joinClassNames('qv-card', 'qv-now', 'is-interactive', className)}
      {...clickableRowProps(onOpen, 'article')}
      {...(onOpen && { 'aria-labelledby': nameId })}
    >
      {cover && (
        <div className="qv-now-media">
          <Cover image={cover} seed={person.id.length} />
          {isBroadcast && <Badge tone="live">{text('cards.now.live')}</Badge>}
        </div>
      )}
      <div className="qv-now-who">
        <Avatar
          person={person}
          size={36}
          status={kind === 'stream' ? 'streaming' : person.status}
          speaking={kind === 'voice'}
          decorative
        />
        <div className="qv-now-text">
          <div id={nameId} className="qv-t-label qv-truncate">
            {person.name}
          </div>
          <div className="qv-now-title qv-t-sm">
            <Icon name={icon} size={14} />
            <span className="qv-truncate">{title}</span>
          </div>
        </div>
      </div>
      <div className="qv-now-foot">
        {others.length > 0 && <AvatarStack people={others} size={22} max={SHOWN_PEOPLE} />}
        <span className="qv-now-where qv-t-caption qv-c-3 qv-truncate">{where}</span>
        {action && (
          <Button
            size="sm"
            variant={kind === 'voice' ? 'success' : 'secondary'}
            aria-label={`${action}, ${person.name}`}
            onClick={onAction}
          >
            {action}
          </Button>
        )}
      </div>
    </article>
  )
}
