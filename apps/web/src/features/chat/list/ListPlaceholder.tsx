/*
 * Fills the place of the messages while there are none to draw: a skeleton as long as nothing has
 * failed, then an error with a button that asks the message store to load the channel again. It
 * keeps no record of the failure itself, so the caller's `failed` alone decides which of the two
 * is seen.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, EmptyState } from '@kelva/ui'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useMessageStore } from '../messages/messageStore'
import { ChatSkeleton } from '../rows/ChatSkeleton'

const SKELETON_ROWS = 8

/** Shown instead of the messages until the first page is loaded. */
export function ListPlaceholder({ channelId, failed }: { channelId: Snowflake; failed: boolean }) {
  const { t } = useI18nNamespace('chat')
  // `isBusy` shows the retry on the button. The store is read through `getState` at the press, so
  // this view does not subscribe to it.
  const { isBusy, run } = useOneAtATime()
  if (!failed) {
    return (
      <div className="chat-list chat-list--waiting" role="status" aria-busy="true" aria-label={t('list.loading')}>
        <ChatSkeleton count={SKELETON_ROWS} />
      </div>
    )
  }
  return (
    <div className="chat-list chat-list--failed" role="alert">
      <EmptyState
        kind="server-error"
        size={120}
        title={t('list.errorTitle')}
        description={t('list.errorBody')}
        action={
          <>
            <Button
              variant="secondary"
              loading={isBusy}
              onClick={() => void run(() => useMessageStore.getState().loadAgain(channelId))}
            >
              {t('list.retry')}
            </Button>
            <StatusPageLink />
          </>
        }
      />
    </div>
  )
}
