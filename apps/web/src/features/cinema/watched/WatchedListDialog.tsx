/*
 * Shows the whole watch history of a channel in a dialog and lets a person hide entries from it.
 * The list reads its pages from the shared history query, joins them and offers to load more. Each
 * row hides its own entry through the server and then marks the query as stale, so the change
 * comes back with the new data and no local copy is edited.
 */
import type { WatchedEntry } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { AvatarStack, Icon, IconButton, Modal } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { formatTimestampStyle } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useAction } from '../../../shell/parts/useAction'
import { LoadErrorCallout } from '../../../shell/settingsKit'
import { cinemaApi } from '../api'
import { formatWatchedDuration, historyKey, useCinemaHistory } from './history'
import { useCinemaPersonView } from './useCinemaPersonView'
import './watched.css'

/** Keeps a date or a length in one line. */
const NO_BREAK = '\u00a0'

interface WatchedListDialogProps {
  channelId: Snowflake
  open: boolean
  onOpenChange: (open: boolean) => void
}

export function WatchedListDialog({ channelId, open, onOpenChange }: WatchedListDialogProps) {
  const { t } = useI18nNamespace('cinema')
  return (
    <Modal open={open} onOpenChange={onOpenChange} title={t('watched.title')} description={t('watched.lead')}>
      <WatchedList channelId={channelId} />
    </Modal>
  )
}

function WatchedList({ channelId }: { channelId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const query = useCinemaHistory(channelId)
  const { data, error, refetch } = query
  // Data is checked before the error: when a later request fails, the entries that are already
  // loaded stay visible. The callout is only for a list that never loaded.
  if (!data) {
    if (error) return <LoadErrorCallout error={error} onRetry={() => void refetch()} />
    return (
      <p role="status" className="qv-t-sm qv-c-3">
        {t('watched.loading')}
      </p>
    )
  }
  // An entry that moved to another page between two requests is listed once.
  const entries = [...new Map(data.pages.flatMap(({ items }) => items).map((entry) => [entry.id, entry])).values()]
  // The Map keeps the place of an entry's first copy and the content of its last, so the pages [a,
  // b] and [b, c] give a, b, c.
  if (!entries.length) return <p className="qv-t-sm qv-c-3">{t('watched.empty')}</p>
  return (
    <>
      <ul className="cin-watched-list">
        {entries.map((entry) => (
          <WatchedRow key={entry.id} channelId={channelId} entry={entry} />
        ))}
      </ul>
      <LoadMore query={query} label={t('watched.more')} />
    </>
  )
}

function WatchedRow({ channelId, entry }: { channelId: Snowflake; entry: WatchedEntry }) {
  const { t } = useI18nNamespace('cinema')
  const language = useLanguage()
  const queryClient = useQueryClient()
  const personView = useCinemaPersonView()
  // Every row has its own action, so hiding one film does not disable the buttons of the others.
  const { isBusy, run } = useAction(t('watched.hideFailed'))
  // `||` and not `??`, so that an empty title gets the substitute too.
  const title = entry.title || t('watched.untitled')
  // `Date.parse` gives milliseconds, hence the division to seconds. Without notes the third fact
  // is left out rather than shown as 0. Spaces within a fact are replaced when it is rendered, so
  // a line breaks only between facts.
  const facts = [
    formatTimestampStyle(Date.parse(entry.watchedAt) / 1000, 'D', language),
    formatWatchedDuration(t, entry.watchedSeconds),
    ...(entry.notes.length ? [t('watched.notes', { count: entry.notes.length })] : []),
  ]

  const hide = () =>
    run(
      async () => {
        // The order matters: a refetch before the server has hidden the entry could bring it back.
        // If this request fails, the next line is skipped.
        await cinemaApi.hideWatch(entry.id)
        // Awaited, so the action lasts until the mounted lists have been fetched again. The key
        // also covers the card and the section of this channel.
        await queryClient.invalidateQueries({ queryKey: historyKey(channelId) })
      },
      { done: t('watched.hidden', { title }) },
    )
  return (
    <li>
      <Icon name={entry.sourceType === 'youtube' ? 'video' : 'film'} size={20} />
      <div className="cin-watched-text">
        <span className="qv-t-label qv-truncate">{title}</span>
        <span className="qv-t-caption qv-c-3">{facts.map((fact) => fact.replaceAll(' ', NO_BREAK)).join(' · ')}</span>
      </div>
      <AvatarStack people={entry.members.map(personView)} max={4} />
      <IconButton
        icon="delete"
        size="sm"
        label={t('watched.hide', { title })}
        disabled={isBusy}
        onClick={() => void hide()}
      />
    </li>
  )
}
