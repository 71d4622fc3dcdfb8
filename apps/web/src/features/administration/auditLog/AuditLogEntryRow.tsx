/*
 * Draws one audit log entry as a list item: who did what to which target, when and why, with its
 * changes folded away. The names arrive already resolved in the row, and whether it is open is
 * decided by the parent. Raw changes are turned into views by describeAuditChange and drawn by
 * AuditChangeRow, which happens only while the row is open.
 */
import type { Snowflake } from '@kelva/contract/records'
import { isAuditAction } from '@kelva/contract/tables'
import { Avatar, Button, Icon } from '@kelva/ui'
import { memo } from 'react'
import { toBasicPersonView } from '../../../core/realtime/views'
import { TaggedText } from '../../../core/texts/TaggedText'
import { RelativeTime } from '../../../shell/parts/dates'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { AuditChangeRow } from './AuditChangeRow'
import { describeAuditChange } from './auditChanges'
import type { AuditRow } from './useAuditRows'

interface AuditLogEntryRowProps extends AuditRow {
  expanded: boolean
  /**
   * Takes the id so that one function can serve all rows. It needs a stable identity, or memo
   * would redraw each row whenever the list renders.
   */
  onToggle: (id: Snowflake) => void
}

/** An action with its author and target, and the details behind a button. */
export const AuditLogEntryRow = memo(function AuditLogEntryRow({
  entry,
  actor,
  actorName,
  target,
  expanded,
  onToggle,
}: AuditLogEntryRowProps) {
  const { t } = useCommunitySettingsI18n()
  // The action may be one this client doesn't know; isAuditAction guards the text key, and the
  // sentence falls back to a general one.
  const { id, action, createdAt, reason } = entry
  // A name that stayed the same only tells what is meant.
  const changes = entry.changes.filter((change) => change.key !== 'name' || change.old !== change.new)
  // Ties the button's aria-controls to the list. The list element stays in the page while closed,
  // hidden and empty, so the reference has something to point at.
  const listId = `cs-audit-${id}`
  return (
    <li className="adm-row adm-audit-entry">
      <span className="adm-audit-actor">
        {actor ? <Avatar person={toBasicPersonView(actor)} size={32} decorative /> : <Icon name="settings" size={18} />}
      </span>
      <div className="adm-row-text">
        <div className="qv-t-body">
          <b>{actorName}</b>{' '}
          <span className="qv-c-2">
            <TaggedText
              t={t}
              i18nKey={isAuditAction(action) ? `audit.sentences.${action}` : 'audit.unknownAction'}
              values={{ target }}
              components={{ b: <b /> }}
            />
          </span>
        </div>
        <div className="qv-t-caption qv-c-3">
          <RelativeTime date={createdAt} />
          {reason && ` · ${t('audit.reason', { reason })}`}
        </div>
      </div>
      {changes.length > 0 && (
        <Button
          size="sm"
          variant="ghost"
          iconRight={expanded ? 'chevron-up' : 'chevron-down'}
          aria-expanded={expanded}
          aria-controls={listId}
          onClick={() => onToggle(id)}
        >
          {t('audit.changes', { count: changes.length })}
        </Button>
      )}
      <dl id={listId} hidden={!expanded} className="adm-audit-changes">
        {expanded &&
          changes.map((change, index) => (
            <AuditChangeRow key={`${change.key} ${index}`} view={describeAuditChange(change)} />
          ))}
      </dl>
    </li>
  )
})
