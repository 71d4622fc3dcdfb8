/*
 * Lets a staff member choose a duration and give a reason, and checks the person's newest
 * suspension before anything is sent. Confirming runs decide inside write, so a refusal by
 * requireKnown reaches write just as a failed request does. The request itself is the parent's
 * suspend.
 */
import type { Snowflake } from '@kelva/contract/records'
import { SUSPEND_DURATIONS, type SuspendDuration } from '@kelva/contract/staff/choices'
import { RadioGroup } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { useKnownSuspension } from './useKnownSuspension'

interface SuspendUserDialogProps {
  /**
   * Used to read the newest account. suspend must act on the same person, or the check would
   * concern somebody else.
   */
  userId: Snowflake
  /** The person's name, for the texts. */
  name: string
  /** `again`: replaces a suspension that the user has seen. */
  suspend: (duration: SuspendDuration, reason: string, again: boolean) => Promise<unknown>
  /** The keys that it affects, besides those that every change affects. */
  refresh: readonly (readonly unknown[])[]
  onClose: () => void
}

/** Suspends somebody for a while, or asks a second person to do so for good. */
export function SuspendUserDialog({ userId, name, suspend, refresh, onClose }: SuspendUserDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // Null, because this dialog has shown no suspension yet. For somebody already suspended the
  // first confirm therefore rejects with a text that describes the suspension. requireKnown
  // remembers it, so the next confirm resolves to true if it is still the same.
  const requireKnown = useKnownSuspension(userId, null, (suspension) => t('users.alreadySuspended', { suspension }))
  const [duration, setDuration] = useState<SuspendDuration>('7d')

  async function decide(reason: string) {
    const again = await requireKnown()
    // again is false for a person who is not suspended, and true for one whose suspension has been
    // reported here.
    return suspend(duration, reason, again)
  }

  return (
    <ReasonConfirmDialog
      title={t('users.suspendTitle', { name })}
      description={t('users.suspendDescription')}
      confirmLabel={t(duration === 'permanent' ? 'users.requestApproval' : 'users.suspend')}
      destructive
      isOnce
      reasonLabel={t('users.suspendReason')}
      reasonHelp={t('users.suspendReasonHelp')}
      onConfirm={(reason) => write(() => decide(reason), { done: t('users.suspended', { name }), refresh })}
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
