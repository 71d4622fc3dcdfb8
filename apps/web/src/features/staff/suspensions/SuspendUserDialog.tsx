import { RadioGroup } from '@kelva/ui'
import { useState } from 'react'
import { SUSPEND_DURATIONS, type SuspendDuration } from '../../../core/domain/staff/choices'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'

interface SuspendUserDialogProps<Answer> {
  /** Whom it is about, for the texts. */
  name: string
  suspend: (duration: SuspendDuration, reason: string) => Promise<Answer>
  /** Of what it touches, beside what every change touches. */
  refresh: readonly (readonly unknown[])[]
  onDone?: (answer: Answer) => void
  onClose: () => void
}

/** Keeps somebody out for a while, or asks a second person to do so for good. */
export function SuspendUserDialog<Answer>({ name, suspend, refresh, onDone, onClose }: SuspendUserDialogProps<Answer>) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [duration, setDuration] = useState<SuspendDuration>('7d')

  async function confirm(reason: string) {
    const answer = await write(() => suspend(duration, reason), { done: t('users.suspended', { name }), refresh })
    onDone?.(answer)
  }

  return (
    <ReasonConfirmDialog
      title={t('users.suspendTitle', { name })}
      description={t('users.suspendDescription')}
      confirmLabel={t(duration === 'permanent' ? 'users.requestApproval' : 'users.suspend')}
      destructive
      reasonLabel={t('users.suspendReason')}
      reasonHelp={t('users.suspendReasonHelp')}
      onConfirm={confirm}
      onClose={onClose}
    >
      <div>
        <div className="qv-t-label dialog-label">{t('users.duration')}</div>
        <RadioGroup
          label={t('users.duration')}
          value={duration}
          onValueChange={setDuration}
          options={SUSPEND_DURATIONS.map((value) => ({
            value,
            label: t(`users.durations.${value}`),
            description: value === 'permanent' ? t('users.permanentHelp') : undefined,
          }))}
        />
      </div>
    </ReasonConfirmDialog>
  )
}
