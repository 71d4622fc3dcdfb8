import { Banner, Button, Modal, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { invalidateCommunity } from '../../../core/communities/communities'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { formatDateTimeLong } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { ONE_HOUR, TimeoutDuration, timeoutSeconds } from '../../../shell/parts/TimeoutDuration'
import { updateMember } from './api'
import type { MemberDialogProps } from './memberDialogs'
import { MemberTargetHeader, useMemberTarget } from './memberTarget'
import { ReasonField, sentReason } from './ReasonField'

/** Silences a member for a while, or lets them speak again. */
export function TimeoutModal({ communityId, userId, onClose }: MemberDialogProps) {
  const { t } = useTranslation('community')
  const language = useLanguage()
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const target = useMemberTarget(communityId, userId)
  const [duration, setDuration] = useState(ONE_HOUR)
  const [reason, setReason] = useState('')
  const [busy, setBusy] = useState<'apply' | 'clear' | null>(null)
  const [error, setError] = useState<string | null>(null)
  const sending = useRef(false)

  const { name, member } = target
  const until = member?.timeoutUntil ? new Date(member.timeoutUntil) : null
  const isRunning = until !== null && until.getTime() > Date.now()
  const seconds = timeoutSeconds(duration)

  async function save(timeoutUntil: string | null) {
    if (sending.current) return
    sending.current = true
    setBusy(timeoutUntil ? 'apply' : 'clear')
    setError(null)
    try {
      await updateMember(communityId, userId, { timeoutUntil, reason: sentReason(reason) })
      void invalidateCommunity(queryClient, communityId)
      toast({ tone: 'success', title: t(timeoutUntil ? 'timeout.done' : 'timeout.cleared', { name }) })
      onClose()
    } catch (problem) {
      setError(errorText(problem))
    } finally {
      sending.current = false
      setBusy(null)
    }
  }

  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('timeout.title', { name })}
      description={t('timeout.description')}
      dismissable={!busy}
      footer={
        <>
          {isRunning && (
            <Button variant="ghost" disabled={busy !== null} loading={busy === 'clear'} onClick={() => save(null)}>
              {t('timeout.clear')}
            </Button>
          )}
          <Button variant="ghost" disabled={busy !== null} onClick={onClose}>
            {t('actions.cancel')}
          </Button>
          <Button
            variant="danger"
            loading={busy === 'apply'}
            disabled={!seconds || busy === 'clear'}
            onClick={() => seconds && save(new Date(Date.now() + seconds * 1000).toISOString())}
          >
            {t('timeout.confirm')}
          </Button>
        </>
      }
    >
      <div className="dialog-form">
        <MemberTargetHeader {...target} />
        {isRunning && (
          <Banner tone="warning" icon="clock">
            {t('timeout.activeUntil', { date: formatDateTimeLong(until, language) })}
          </Banner>
        )}
        <TimeoutDuration t={t} value={duration} onChange={setDuration} />
        <ReasonField value={reason} onChange={setReason} />
        <DialogError text={error} />
      </div>
    </Modal>
  )
}
