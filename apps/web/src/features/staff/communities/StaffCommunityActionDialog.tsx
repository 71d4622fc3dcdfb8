/*
 * Asks for a reason and then sends the chosen change of a community. Suspending has a dialog of
 * its own, while the other actions share one that is driven by a table of texts and requests. Both
 * ways refresh the same caches.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { CommunityChange, StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { SuspendCommunityDialog } from '../suspensions/SuspendCommunityDialog'
import { changeCommunity, suspendCommunity, touchedByCommunity, unsuspendCommunity } from './api'

/** The names are those of the buttons' texts. */
export type CommunityAction = 'verify' | 'unverify' | 'blockDiscover' | 'allowDiscover' | 'unsuspend' | 'suspend'

interface Question {
  /** The prefix of its text keys. */
  texts: string
  send: (id: Snowflake, reason: string) => Promise<unknown>
}

/**
 * Fixes the change first and leaves id and reason for later, so that its result has the same
 * signature as unsuspendCommunity and fits the same table.
 */
const change =
  (wanted: CommunityChange): Question['send'] =>
  (id, reason) =>
    changeCommunity(id, wanted, reason)

/**
 * The type demands an entry for each action but suspend, so a new action does not compile without
 * one. The text prefix can differ from the action: blockDiscover reads blockTitle and
 * blockDescription, but its button uses blockDiscover.
 */
const QUESTIONS: Record<Exclude<CommunityAction, 'suspend'>, Question> = {
  verify: { texts: 'verify', send: change({ verified: true }) },
  unverify: { texts: 'unverify', send: change({ verified: false }) },
  blockDiscover: { texts: 'block', send: change({ discoveryBlocked: true }) },
  allowDiscover: { texts: 'unblock', send: change({ discoveryBlocked: false }) },
  unsuspend: { texts: 'unsuspend', send: unsuspendCommunity },
}

interface StaffCommunityActionDialogProps {
  action: CommunityAction
  community: StaffCommunityDetail
  onClose: () => void
}

export function StaffCommunityActionDialog({ action, community, onClose }: StaffCommunityActionDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { id, name } = community
  const refresh = touchedByCommunity(id)
  // This early return also narrows the type of action, without which the lookup in QUESTIONS would
  // not compile.
  if (action === 'suspend') {
    const suspend = (reason: string) => suspendCommunity(id, reason)
    return <SuspendCommunityDialog {...{ name, suspend, refresh, onClose }} />
  }
  const { texts, send } = QUESTIONS[action]
  return (
    <ReasonConfirmDialog
      title={t(`communities.${texts}Title`, { name })}
      description={t(`communities.${texts}Description`)}
      confirmLabel={t(`communities.${action}`)}
      destructive={action === 'blockDiscover'}
      isOnce={action === 'unsuspend'}
      onConfirm={(reason) => write(() => send(id, reason), { refresh })}
      onClose={onClose}
    />
  )
}
