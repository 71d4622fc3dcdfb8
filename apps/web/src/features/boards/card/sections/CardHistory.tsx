import type { CardDetail, CardHistoryEntry } from '@kelva/contract/boards'
import type { Snowflake, User } from '@kelva/contract/records'
import { useI18nNamespace, useLanguage } from '../../../../core/texts/i18n'
import { RelativeTime } from '../../../../shell/parts/dates'
import { formatCardDate } from '../cardDates'
import { CardSection } from './CardSection'

interface CardHistoryProps {
  card: CardDetail
  people: ReadonlyMap<Snowflake, User>
}

export function CardHistory({ card, people }: CardHistoryProps) {
  const { t } = useI18nNamespace('boards')
  const language = useLanguage()
  if (card.activity.length === 0) return null

  const nameOf = (id: Snowflake | null | undefined) => (id && people.get(id)?.displayName) || t('unknownUser')
  function sentence({ kind, data }: CardHistoryEntry): string {
    const { list = '', from = '', to = '', title = '', text = '', filename: file = '', userId, dueAt } = data
    return t(`activity.${kind}`, {
      list,
      from,
      to,
      title,
      text,
      file,
      user: nameOf(userId),
      due: dueAt ? formatCardDate(language, dueAt) : t('activity.noDue'),
      // Turkish says that a date was removed with another verb.
      context: kind === 'due' && !dueAt ? 'removed' : undefined,
    })
  }
  return (
    <CardSection icon="activity" title={t('card.activity')}>
      <ul className="board-history">
        {card.activity.map((entry) => (
          <li key={entry.id}>
            <strong>{nameOf(entry.actorId)}</strong> {sentence(entry)} · <RelativeTime date={entry.createdAt} />
          </li>
        ))}
      </ul>
    </CardSection>
  )
}
