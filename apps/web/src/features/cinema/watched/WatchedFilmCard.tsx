/*
 * Shows which number the current film has in the shared history and opens the full list on
 * request. The number comes from the first page of the history query, which the dialog reads under
 * the same key, so both follow the same cached data. The dialog is mounted only while it is open.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon } from '@kelva/ui'
import { useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useCinemaHistory } from './history'
import { WatchedListDialog } from './WatchedListDialog'
import './watched.css'

/** Shown above a salon's chat: how many films these people have watched, with the current one. */
export function WatchedFilmCard({ channelId }: { channelId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const [isListOpen, setIsListOpen] = useState(false)
  const { data } = useCinemaHistory(channelId)
  const total = data?.pages[0]?.total
  // Undefined means that no page has arrived yet. A total of 0 is an answer and passes, and the
  // current film is then number 1.
  if (total === undefined) return null
  return (
    <div className="cin-watched-card">
      <Icon name="film" size={20} />
      <div className="cin-watched-text">
        <span className="qv-t-label">{t('watched.nth', { n: total + 1 })}</span>
        <span className="qv-t-caption qv-c-3">{t('watched.cardSub')}</span>
      </div>
      <Button size="sm" variant="ghost" onClick={() => setIsListOpen(true)}>
        {t('watched.list')}
      </Button>
      {isListOpen && <WatchedListDialog channelId={channelId} open onOpenChange={setIsListOpen} />}
    </div>
  )
}
