/*
 * Sets, replaces or clears a member's timeout. The chosen duration becomes seconds, which
 * setTimeoutOf turns into an end time by the server's clock; null in their place clears the
 * timeout. Both buttons go through the same save function, and a flag remembers which of them was
 * pressed. The banner and the button for clearing appear only while a timeout is running.
 */
import { Banner, Button, Modal, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { invalidateCommunity } from '../../../core/communities/communities'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { formatDateTimeLong } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { ONE_HOUR, TimeoutDuration, timeoutSeconds } from '../../../shell/parts/TimeoutDuration'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { setTimeoutOf } from './api'
import type { MemberDialogProps } from './memberDialogs'
import { MemberTargetHeader, useMemberTarget } from './memberTarget'
import { ReasonField, sentReason } from './ReasonField'

/** Silences a member for a while, or lets them speak again. */
export function TimeoutModal({ communityId, userId, onClose }: MemberDialogProps) {
  const { t } = useTranslation('community')
  const language = useLanguage()
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const target = useMemberTarget(communityId, userId)
  const [duration, setDuration] = useState(ONE_HOUR)
  const [reason, setReason] = useState('')
  const { isSending, error, submit } = useSubmission(useApiErrorText())
  // Tells the two requests apart while one is being sent, so that only the pressed button shows
  // its spinner.
  const [isClearing, setIsClearing] = useState(false)

  const { name, member } = target
  const until = member?.timeoutUntil ? new Date(member.timeoutUntil) : null
  // An end time in the past may still be stored, so its presence alone does not count as a running
  // timeout.
  const isRunning = until !== null && until.getTime() > Date.now()
  const seconds = timeoutSeconds(duration)

  // Takes the length in seconds, not an end time: 600 sent at 12:00 silences until 12:10. Null
  // lets the member speak again.
  const save = (lastsSeconds: number | null) =>
    submit(async () => {
      // Set before the request starts, or the spinner would appear on the wrong button while
      // waiting.
      setIsClearing(lastsSeconds === null)
      // The reason goes along when a timeout is cleared, too; a blank one is sent as undefined. A
      // failure here skips the toast and the closing, so the text stays for another try.
      await setTimeoutOf(communityId, userId, lastsSeconds, sentReason(reason))
      void invalidateCommunity(queryClient, communityId)
      toast({ tone: 'success', title: t(lastsSeconds ? 'timeout.done' : 'timeout.cleared', { name }) })
      onClose()
    })

  // While a request is being sent the dialog cannot be dismissed or cancelled. Without a usable
  // duration the confirm button is disabled, and its handler checks the seconds again before
  // saving.
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('timeout.title', { name })}
      description={t('timeout.description')}
      dismissable={!isSending}
      footer={
        <>
          {isRunning && (
            <Button variant="ghost" disabled={isSending} loading={isSending && isClearing} onClick={() => save(null)}>
              {t('timeout.clear')}
            </Button>
          )}
          <Button variant="ghost" disabled={isSending} onClick={onClose}>
            {t('actions.cancel')}
          </Button>
          <Button
            variant="danger"
            loading={isSending && !isClearing}
            disabled={!seconds || (isSending && isClearing)}
            onClick={() => seconds && save(seconds)}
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
