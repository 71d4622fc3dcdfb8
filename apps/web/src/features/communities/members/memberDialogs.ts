/** The dialogs for a single member, loaded together when the first of them opens. */
import type { Snowflake } from '@kelva/contract/records'

export { NicknameModal } from './NicknameModal'
export { BanModal, KickModal, LeaveModal } from './removalDialogs'
export { TimeoutModal } from './TimeoutModal'

export interface MemberDialogProps {
  communityId: Snowflake
  userId: Snowflake
  onClose: () => void
}
