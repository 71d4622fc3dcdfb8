import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'

interface SuspendCommunityDialogProps {
  /** The community's name, for the texts. */
  name: string
  suspend: (reason: string) => Promise<unknown>
  /** The keys that it affects, besides those that every change affects. */
  refresh: readonly (readonly unknown[])[]
  onClose: () => void
}

/** Asks a second person to close a community for everybody. */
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
      // The suspension always waits for the second person.
      onConfirm={(reason) => write(() => suspend(reason), { done: t('approvals.requestedToast'), refresh })}
      onClose={onClose}
    />
  )
}
