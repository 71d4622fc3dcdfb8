import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'

interface SuspendCommunityDialogProps<Answer> {
  /** Which one, for the texts. */
  name: string
  suspend: (reason: string) => Promise<Answer>
  /** Of what it touches, beside what every change touches. */
  refresh: readonly (readonly unknown[])[]
  onDone?: (answer: Answer) => void
  onClose: () => void
}

/** Asks a second person to close a community to everybody. */
export function SuspendCommunityDialog<Answer>(props: SuspendCommunityDialogProps<Answer>) {
  const { name, suspend, refresh, onDone, onClose } = props
  const { t } = useStaffI18n()
  const write = useStaffWrite()

  async function confirm(reason: string) {
    // It never happens at once.
    const answer = await write(() => suspend(reason), { done: t('approvals.requestedToast'), refresh })
    onDone?.(answer)
  }

  return (
    <ReasonConfirmDialog
      title={t('communities.suspendTitle', { name })}
      description={t('communities.suspendDescription')}
      confirmLabel={t('users.requestApproval')}
      destructive
      reasonLabel={t('communities.suspendReason')}
      reasonHelp={t('communities.suspendReasonHelp')}
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}
