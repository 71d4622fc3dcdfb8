import type { LocaleCode, MessageRecord, Snowflake } from '@kelva/contract/records'
import { EmptyState, IconButton, Skeleton } from '@kelva/ui'
import { useEffect } from 'react'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { formatCalendarDateTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { recordRow } from '../../../shell/parts/recordRow'
import { useAction } from '../../../shell/parts/useAction'
import { Markdown } from '../markdown/Markdown'
import { useMessageStore } from '../messages/messageStore'
import { type NameOf, useShownName } from '../rows/useShownName'

interface PinnedMessagesPanelProps {
  channelId: Snowflake
  mayUnpin: boolean
  locale: LocaleCode
  nameOf: NameOf
  onJump: (messageId: Snowflake) => void
}

export function PinnedMessagesPanel({ channelId, mayUnpin, locale, nameOf, onJump }: PinnedMessagesPanelProps) {
  const { t } = useI18nNamespace('chat')
  const pins = useMessageStore((state) => state.pins[channelId])
  const { loadPins } = useMessageStore.getState()

  // A failed load is repeated with the next connection, or when the panel is opened again.
  const needsLoad = !pins || pins.stale
  const hasFailed = () => useMessageStore.getState().pins[channelId]?.status === 'error'
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (needsLoad || hasFailed()) void loadPins(channelId)
  }, [needsLoad, loadPins, channelId])
  useAfterConnect(() => void (hasFailed() && loadPins(channelId)))

  const items = pins?.items
  return (
    <div className="chat-pins">
      <h2 className="qv-t-h3">{t('pins.title')}</h2>
      {!items && pins?.status === 'error' && <p role="alert">{t('pins.error')}</p>}
      {!items && pins?.status !== 'error' && [0, 1, 2].map((row) => <PinSkeleton key={row} />)}
      {items?.length === 0 && <EmptyState kind="no-pins" size={110} headingLevel={3} />}
      {items && items.length > 0 && (
        <ul>
          {items.map((message) => (
            <Pin
              key={message.id}
              message={message}
              locale={locale}
              nameOf={nameOf}
              onJump={() => onJump(message.id)}
              mayUnpin={mayUnpin}
            />
          ))}
        </ul>
      )}
    </div>
  )
}

interface PinProps {
  message: MessageRecord
  locale: LocaleCode
  nameOf: NameOf
  onJump: () => void
  mayUnpin: boolean
}

const Pin = recordRow(function Pin({ message, locale, nameOf, onJump, mayUnpin }: PinProps) {
  const { t } = useI18nNamespace('chat')
  const name = useShownName(nameOf, message.author?.id)
  const { run } = useAction(t('pin.failed'))
  const { loadPins, setPinned } = useMessageStore.getState()
  const { id, channelId } = message
  const unpin = () => run(() => setPinned(channelId, id, false), { done: () => loadPins(channelId) })
  return (
    <li className="chat-pin">
      <div className="chat-pin-head">
        <b className="qv-truncate">{message.authorName || name}</b>
        <time dateTime={message.createdAt}>
          {formatCalendarDateTime(Date.parse(message.createdAt), Date.now(), locale)}
        </time>
        <IconButton icon="forward" size="sm" label={t('pins.jump')} onClick={onJump} />
        {mayUnpin && <IconButton icon="close" size="sm" label={t('menu.unpin')} onClick={() => void unpin()} />}
      </div>
      <div className="chat-pin-text">
        {message.content ? <Markdown content={message.content} inline /> : t('reply.attachment')}
      </div>
    </li>
  )
}, 'li')

function PinSkeleton() {
  return (
    <div className="chat-pin" aria-hidden="true">
      <Skeleton w={140} />
      <Skeleton w="80%" />
    </div>
  )
}
