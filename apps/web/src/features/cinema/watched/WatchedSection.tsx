/*
 * Shows a short extract of a channel's watch history with its total, and a button that opens the
 * full list. Everything comes from the first page of the shared history query, so entries that are
 * hidden in the dialog vanish here too. Without any films the section is absent, except while its
 * dialog is open.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon } from '@kelva/ui'
import { useId, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { formatWatchedDuration, useCinemaHistory } from './history'
import { WatchedListDialog } from './WatchedListDialog'
import './watched.css'

const SHOWN = 3

/** The newest films that people have watched together, beside their conversation. */
export function WatchedSection({ channelId }: { channelId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const titleId = useId()
  const [isListOpen, setIsListOpen] = useState(false)
  const { data } = useCinemaHistory(channelId)
  // Undefined until the first page arrives, which the check below treats like a total of 0.
  const newest = data?.pages[0]
  // The dialog stays open when its last entry is removed.
  if (!newest?.total && !isListOpen) return null
  // The dialog is a child of this section, so returning null would close it under the person's
  // hands. For that case the heading can show 0 above an empty list.
  return (
    <section aria-labelledby={titleId} className="cin-watched">
      <h3 id={titleId} className="qv-t-micro qv-c-3">
        {`${t('watched.title')} · ${newest?.total ?? 0}`}
      </h3>
      <ul className="cin-watched-short">
        {newest?.items.slice(0, SHOWN).map(({ id, title, watchedSeconds }) => (
          <li key={id}>
            <Icon name="film" size={16} />
            <span className="qv-truncate">{title || t('watched.untitled')}</span>
            <span className="qv-t-caption qv-c-3">{formatWatchedDuration(t, watchedSeconds)}</span>
          </li>
        ))}
      </ul>
      <Button size="sm" variant="secondary" iconRight="chevron-right" onClick={() => setIsListOpen(true)}>
        {t('watched.all')}
      </Button>
      {isListOpen && <WatchedListDialog channelId={channelId} open onOpenChange={setIsListOpen} />}
    </section>
  )
}
