import { DELETE_MESSAGE_WINDOWS, LIMITS } from '@kelva/contract/limits'
import type { ModerationAction } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, RadioGroup, TextArea, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { ONE_HOUR, TimeoutDuration, timeoutSeconds } from '../../../shell/parts/TimeoutDuration'
import { buildCaseBody } from '../actionRules'
import { createModerationCase } from '../api'
import { type ModerationPerson, toAvatarPerson } from '../parts/people'
import { useDurationText, useModerationI18n } from '../parts/texts'
import { useReportNote } from '../queue/useReportNote'

export type DialogAction = Exclude<ModerationAction, 'NOTE'>

const DESTRUCTIVE_ACTIONS: ReadonlySet<DialogAction> = new Set(['DELETE_MESSAGE', 'TIMEOUT', 'KICK', 'BAN'])

type MessageWindow = (typeof DELETE_MESSAGE_WINDOWS)[number]

interface ModerationActionDialogProps {
  communityId: Snowflake
  action: DialogAction
  target: ModerationPerson
  /** The open report that the action closes. */
  reportId: Snowflake | null
  messageId: Snowflake | null
  onClose: () => void
}

/** Asks for the details of an action, above all its reason, and records it as a case. */
export function ModerationActionDialog({
  communityId,
  action,
  target,
  reportId,
  messageId,
  onClose,
}: ModerationActionDialogProps) {
  const { t } = useModerationI18n()
  const durationText = useDurationText()
  const { toast } = useToast()
  const cache = useQueryClient()
  const community = useGatewayStore((state) => state.communities[communityId]?.name ?? '')
  const [reason, setReason] = useState('')
  const [timeout, setTimeoutDraft] = useState(ONE_HOUR)
  const [history, setHistory] = useState<MessageWindow>(0)
  const durationSec = action === 'TIMEOUT' ? timeoutSeconds(timeout) : null
  const { id: userId, name, username } = target
  const { addNote } = useReportNote(reportId)

  async function confirm() {
    const deleteMessageSeconds = action === 'BAN' ? history : null
    const input = { userId, action, reason, durationSec, deleteMessageSeconds, reportId, messageId }
    await createModerationCase(cache, communityId, buildCaseBody(input))
    toast({
      tone: 'success',
      title: t(`actions.${action}.done`, { name, duration: durationSec ? durationText(durationSec) : '' }),
    })
    await addNote()
  }

  const isWarning = action === 'WARN'
  return (
    <AsyncConfirmDialog
      title={t(`actions.${action}.title`, { name })}
      description={t(`actions.${action}.description`, { name, community })}
      confirmLabel={t(`actions.${action}.confirm`)}
      destructive={DESTRUCTIVE_ACTIONS.has(action)}
      canConfirm={(action !== 'TIMEOUT' || durationSec !== null) && (!isWarning || reason.trim() !== '')}
      size="md"
      onConfirm={confirm}
      onClose={onClose}
    >
      <div className="mod-subject">
        <Avatar person={toAvatarPerson(target)} size={36} decorative />
        <div className="mod-subject-text">
          <div className="qv-t-label">{name}</div>
          {username && <div className="qv-t-caption qv-c-3">@{username}</div>}
        </div>
      </div>
      {action === 'TIMEOUT' && (
        <div>
          <div className="qv-t-label dialog-label">{t('timeout.duration')}</div>
          <TimeoutDuration t={t} value={timeout} onChange={setTimeoutDraft} />
        </div>
      )}
      {action === 'BAN' && (
        <div>
          <div className="qv-t-label dialog-label">{t('ban.history')}</div>
          <RadioGroup
            label={t('ban.history')}
            value={String(history)}
            options={DELETE_MESSAGE_WINDOWS.map((window) => ({
              value: String(window),
              label: t(`ban.historyOptions.${window}`),
            }))}
            onValueChange={(window) => setHistory(Number(window) as MessageWindow)}
          />
        </div>
      )}
      <TextArea
        label={t(isWarning ? 'actions.reasonRequired' : 'actions.reason')}
        placeholder={t('actions.reasonPlaceholder')}
        help={t(action === 'DELETE_MESSAGE' ? 'actions.reasonAudit' : 'actions.reasonNotified')}
        required={isWarning}
        autoFocus={isWarning}
        rows={2}
        counter
        maxLength={LIMITS.reasonLength}
        value={reason}
        onChange={(event) => setReason(event.target.value)}
      />
      {reportId && <p className="qv-t-caption qv-c-3">{t('actions.linksReport')}</p>}
    </AsyncConfirmDialog>
  )
}
