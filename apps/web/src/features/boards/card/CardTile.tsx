import type { BoardCard, BoardLabel } from '@kelva/contract/boards'
import type { Snowflake, User } from '@kelva/contract/records'
import { Avatar, Icon, joinClassNames } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { HTMLAttributes, KeyboardEvent } from 'react'
import { toPersonView } from '../../../core/people/relationships'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { formatCardDue } from './cardDates'
import { DueChip, LabelChip, PriorityChip } from './chips'
import '@kelva/ui/components/Card/Card.css'
import './cardTile.css'
import { recordRow } from '../../../shell/parts/recordRow'

const SHOWN_ASSIGNEES = 3

export interface CardTileProps {
  card: BoardCard
  /** The tables of the board that lists it. Pass the same objects each time, or hundreds of tiles render again. */
  users: ReadonlyMap<Snowflake, User>
  labels: ReadonlyMap<Snowflake, BoardLabel>
  onOpen: (cardId: Snowflake) => void
  /** The copy that follows the pointer. */
  overlay?: boolean
  /** The attributes that make the tile draggable; it stays a single button for the Tab key. */
  handle?: HTMLAttributes<HTMLElement>
}

const found = <Value,>(ids: readonly Snowflake[], table: ReadonlyMap<Snowflake, Value>): Value[] =>
  ids.flatMap((id) => table.get(id) ?? [])

/** A card in short, wherever cards are listed. */
export const CardTile = recordRow(function CardTile({
  card,
  users,
  labels,
  onOpen,
  overlay = false,
  handle,
}: CardTileProps) {
  const { t } = useI18nNamespace('boards')
  const shownLabels = found(card.labelIds, labels)

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    handle?.onKeyDown?.(event)
    // Space picks up what can be dragged, and both keys put it down.
    const opens = event.key === 'Enter' ? !handle?.['aria-pressed'] : event.key === ' ' && !handle
    if (!opens || event.defaultPrevented) return
    event.preventDefault()
    onOpen(card.id)
  }

  return (
    <div
      {...handle}
      role="button"
      tabIndex={0}
      aria-label={card.title}
      className={joinClassNames('qv-card is-interactive board-card', overlay && 'is-overlay')}
      onClick={() => onOpen(card.id)}
      onKeyDown={onKeyDown}
    >
      {shownLabels.length > 0 && (
        <div className="board-card-labels">
          {shownLabels.map((label) => (
            <LabelChip key={label.id} label={label} />
          ))}
        </div>
      )}
      <div className="board-card-title">{card.title}</div>
      <CardMarks card={card} people={found(card.assigneeIds, users)} t={t} />
    </div>
  )
})

function CardMarks({ card, people, t }: { card: BoardCard; people: User[]; t: TFunction }) {
  const language = useLanguage()
  const { priority, dueAt, checklist, comments, attachments, hasDescription } = card
  const isBare =
    !priority && !dueAt && !checklist.total && !comments && !attachments && !hasDescription && people.length === 0
  if (isBare) return null
  return (
    <div className="board-card-marks">
      {priority && <PriorityChip priority={priority} t={t} />}
      {dueAt && (
        <DueChip card={card} t={t}>
          {formatCardDue(language, dueAt)}
        </DueChip>
      )}
      {checklist.total > 0 && (
        <span className={joinClassNames('board-chip', checklist.done === checklist.total && 'is-complete')}>
          <Icon name="check" size={12} />
          {`${checklist.done}/${checklist.total}`}
        </span>
      )}
      {comments > 0 && (
        <span className="board-chip" title={t('commentsCount', { count: comments })}>
          <Icon name="chat" size={12} />
          {comments}
        </span>
      )}
      {attachments > 0 && (
        <span className="board-chip" title={t('attachmentsCount', { count: attachments })}>
          <Icon name="upload" size={12} />
          {attachments}
        </span>
      )}
      {hasDescription && (
        <span className="board-chip" title={t('hasDescription')}>
          <Icon name="file" size={12} />
        </span>
      )}
      {people.length > 0 && (
        <span className="board-card-people">
          {people.slice(0, SHOWN_ASSIGNEES).map((user) => (
            <Avatar key={user.id} person={toPersonView(user, null)} size={20} />
          ))}
          {people.length > SHOWN_ASSIGNEES && (
            <span className="board-chip">{`+${people.length - SHOWN_ASSIGNEES}`}</span>
          )}
        </span>
      )}
    </div>
  )
}
