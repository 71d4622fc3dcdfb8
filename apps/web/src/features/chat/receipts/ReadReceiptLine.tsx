/*
 * Renders the receipt line under a message. A direct conversation gets a plain seen text; a group
 * gets a count of the readers, with their names in a tooltip and in the accessible label.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Tooltip } from '@kelva/ui'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'

/** Shown under the last own message that somebody has read. */
export function ReadReceiptLine({ readers, group }: { readers: readonly Snowflake[]; group: boolean }) {
  const { t } = useI18nNamespace('chat')
  // The selector joins the names into one string, so store updates that leave these names alone
  // compare equal. A reader who is not in `users` appears under the unknown-user text.
  const names = useGatewayStore(({ users }) =>
    readers.map((id) => users[id]?.displayName ?? t('markdown.unknownUser')).join(', '),
  )
  if (!group) {
    return (
      <p className="chat-receipt" data-testid="read-receipt">
        {t('receipts.seen')}
      </p>
    )
  }
  return (
    <p className="chat-receipt" data-testid="read-receipt">
      <Tooltip content={names}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus */}
        <span role="note" tabIndex={0} aria-label={t('receipts.seenBy', { names })}>
          {t('receipts.seenCount', { count: readers.length })}
        </span>
      </Tooltip>
    </p>
  )
}
