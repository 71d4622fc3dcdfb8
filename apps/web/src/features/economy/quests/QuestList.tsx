/*
 * Reads the quests and draws a card for each, once loading, a missing answer and an empty list
 * have been dealt with.
 */
import { Button, EmptyState, Skeleton } from '@kelva/ui'
import { useQuests } from '../api'
import { useMarketText } from '../useMarketText'
import { QuestCard } from './QuestCard'
import './quests.css'

/** The open quests, or only the first of them. */
export function QuestList({ limit }: { limit?: number }) {
  const { t } = useMarketText()
  const { data, isPending, refetch } = useQuests()
  if (isPending) {
    return (
      <div className="eco-quests" aria-busy="true">
        <Skeleton h={150} r={14} />
        <Skeleton h={150} r={14} />
      </div>
    )
  }
  // Tests the data and not the error, so a failed refresh leaves the quests that were already read
  // on the page.
  if (!data) {
    return <EmptyState kind="server-error" action={<Button onClick={() => void refetch()}>{t('retry')}</Button>} />
  }
  if (data.quests.length === 0) {
    return (
      <EmptyState
        kind="no-notifications"
        headingLevel={3}
        title={t('quests.empty')}
        description={t('quests.emptyHelp')}
      />
    )
  }
  // Without a limit, slice gets undefined as its end and keeps the whole list.
  return (
    <ul className="eco-quests">
      {data.quests.slice(0, limit).map((quest) => (
        <QuestCard key={quest.id} quest={quest} />
      ))}
    </ul>
  )
}
