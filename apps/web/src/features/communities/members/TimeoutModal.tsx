import { Banner, Button, Input, joinClassNames, Modal, SelectField, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { invalidateCommunity } from '../../../core/communities/communities'
import { parseCustomDuration, TIMEOUT_PRESETS, TIMEOUT_UNITS, type TimeoutUnit } from '../../../core/domain/timeouts'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { formatDateTimeLong } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/AsyncConfirmDialog'
import { radioItemProps } from '../radioItems'
import { updateMember } from './api'
import type { MemberDialogProps } from './memberDialogs'
import { MemberTargetHeader, useMemberTarget } from './memberTarget'
import { ReasonField, sentReason } from './ReasonField'
import '@kelva/ui/components/Chip/Chip.css'

const CHOICES = [...TIMEOUT_PRESETS, 'custom'] as const
type Choice = (typeof CHOICES)[number]

/** Silences a member for a while, or lets them speak again. */
export function TimeoutModal({ communityId, userId, onClose }: MemberDialogProps) {
  const { t } = useTranslation('community')
  const language = useLanguage()
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const target = useMemberTarget(communityId, userId)
  const [choice, setChoice] = useState<Choice>(3600)
  const [amount, setAmount] = useState('2')
  const [unit, setUnit] = useState<TimeoutUnit>('h')
  const [reason, setReason] = useState('')
  const [busy, setBusy] = useState<'apply' | 'clear' | null>(null)
  const [error, setError] = useState<string | null>(null)
  const sending = useRef(false)

  const { name, member } = target
  const until = member?.timeoutUntil ? new Date(member.timeoutUntil) : null
  const isRunning = until !== null && until.getTime() > Date.now()
  const seconds = choice === 'custom' ? parseCustomDuration(amount, unit) : choice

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
        <DurationChips value={choice} onChange={setChoice} />
        {choice === 'custom' && (
          <div className="timeout-custom">
            <Input
              label={t('timeout.amount')}
              inputMode="decimal"
              value={amount}
              onChange={(event) => setAmount(event.target.value)}
              error={seconds === null && t('timeout.customInvalid')}
            />
            <SelectField
              label={t('timeout.unit')}
              value={unit}
              onChange={(event) => setUnit(event.target.value as TimeoutUnit)}
            >
              {TIMEOUT_UNITS.map((option) => (
                <option key={option} value={option}>
                  {t(`timeout.units.${option}`)}
                </option>
              ))}
            </SelectField>
          </div>
        )}
        <ReasonField value={reason} onChange={setReason} />
        <DialogError text={error} />
      </div>
    </Modal>
  )
}

function DurationChips({ value, onChange }: { value: Choice; onChange: (value: Choice) => void }) {
  const { t } = useTranslation('community')
  return (
    <div className="timeout-chips" role="radiogroup" aria-label={t('timeout.duration')}>
      {CHOICES.map((choice) => (
        <button
          key={choice}
          className={joinClassNames('qv-chip', choice === value && 'is-selected')}
          {...radioItemProps(CHOICES, choice, value, onChange)}
        >
          {t(`timeout.presets.${choice}`)}
        </button>
      ))}
    </div>
  )
}
