import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'

interface SuspendCommunityDialogProps {
  /** Which one, for the texts. */
  name: string
  suspend: (reason: string) => Promise<unknown>
  /** Of what it touches, beside what every change touches. */
  refresh: readonly (readonly unknown[])[]
  onClose: () => void
}

/** Asks a second person to close a community to everybody. */
export function SuspendCommunityDialog({ name, suspend, refresh, onClose }: SuspendCommunityDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()

  return (
    <ReasonConfirmDialog
      title={t('communities.suspendTitle', { name })}
      description={t('communities.suspendDescription')}
      confirmLabel={t('users.requestApproval')}
      destructive
      isOnce
      reasonLabel={t('communities.suspendReason')}
      reasonHelp={t('communities.suspendReasonHelp')}
      // It never happens at once.
      onConfirm={(reason) => write(() => suspend(reason), { done: t('approvals.requestedToast'), refresh })}
      onClose={onClose}
    />
  )
}
