import type { BoardLabel, CardDetail } from '@kelva/contract/boards'
import type { Snowflake, User } from '@kelva/contract/records'
import { Avatar, Checkbox } from '@kelva/ui'
import { type ReactNode, useId } from 'react'
import { toPersonView } from '../../../core/people/relationships'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { cardApi } from '../api'
import { dueStatus } from '../dueStatus'
import { formatCardDate } from './cardDates'
import { DueChip, LabelChip, PriorityChip } from './chips'
import type { WriteCard } from './useCardWrite'

interface CardFactsProps {
  card: CardDetail
  labels: readonly BoardLabel[]
  people: ReadonlyMap<Snowflake, User>
  canTick: boolean
  write: WriteCard
}

/** People, labels, date and priority: each only where it is set. */
export function CardFacts({ card, labels, people, canTick, write }: CardFactsProps) {
  const { t } = useI18nNamespace('boards')
  const language = useLanguage()
  const { dueAt, dueDone, priority } = card
  const assignees = card.assigneeIds.flatMap((id) => people.get(id) ?? [])
  const own = card.labelIds.flatMap((id) => labels.find((label) => label.id === id) ?? [])
  if (assignees.length === 0 && own.length === 0 && !dueAt && !priority) return null
  return (
    <div className="board-facts">
      {assignees.length > 0 && (
        <CardFact caption={t('card.members')}>
          {assignees.map((user) => (
            <span key={user.id} className="board-person">
              <Avatar person={toPersonView(user, null)} size={22} decorative />
              <span className="qv-truncate">{user.displayName}</span>
            </span>
          ))}
        </CardFact>
      )}
      {own.length > 0 && (
        <CardFact caption={t('card.labels')}>
          {own.map((label) => (
            <LabelChip key={label.id} label={label} large />
          ))}
        </CardFact>
      )}
      {dueAt && (
        <CardFact caption={t('card.due')}>
          <Checkbox
            label={t('card.dueDone')}
            checked={dueDone}
            disabled={!canTick}
            onCheckedChange={(done) => void write(() => cardApi.patch(card, { dueDone: done }))}
          />
          <DueChip card={card} t={t}>
            {formatCardDate(language, dueAt)}
          </DueChip>
          <span className="qv-t-sm qv-c-2">{t(`due.${dueStatus(card)}`)}</span>
        </CardFact>
      )}
      {priority && (
        <CardFact caption={t('card.priority')}>
          <PriorityChip priority={priority} t={t} />
        </CardFact>
      )}
    </div>
  )
}

function CardFact({ caption, children }: { caption: string; children: ReactNode }) {
  const id = useId()
  return (
    <div className="board-fact" role="group" aria-labelledby={id}>
      <div id={id} className="qv-t-micro qv-c-3">
        {caption}
      </div>
      <div className="board-fact-content">{children}</div>
    </div>
  )
}
