import type { ReactNode } from 'react'
import {
  BanModal,
  CommunityPrivacyModal,
  CreateChannelModal,
  DeleteChannelModal,
  KickModal,
  LeaveModal,
  NicknameModal,
  RulesScreeningModal,
  TimeoutModal,
} from '../core/shellModules'
import { type ShellModal, useModalStore } from '../core/shellStores'

const MEMBER_DIALOGS = { nickname: NicknameModal, timeout: TimeoutModal, kick: KickModal, ban: BanModal }

/** Shows the one dialog that some part of the application asked for. */
export function ModalHost() {
  const { modal, close } = useModalStore()
  return modal && dialogOf(modal, close)
}

function dialogOf(modal: ShellModal, onClose: () => void): ReactNode {
  switch (modal.kind) {
    case 'create-channel': {
      const { communityId, parentId = null, type } = modal
      return (
        <CreateChannelModal {...{ communityId, parentId, onClose }} initialType={type} category={false} key="channel" />
      )
    }
    case 'create-category':
      return (
        <CreateChannelModal communityId={modal.communityId} parentId={null} category onClose={onClose} key="category" />
      )
    case 'delete-channel':
      return <DeleteChannelModal channelId={modal.channelId} onClose={onClose} key={modal.channelId} />
    case 'rules':
      return <RulesScreeningModal communityId={modal.communityId} onClose={onClose} />
    case 'privacy':
      return <CommunityPrivacyModal communityId={modal.communityId} onClose={onClose} />
    case 'leave':
      return <LeaveModal communityId={modal.communityId} onClose={onClose} />
    case 'nickname':
    case 'timeout':
    case 'kick':
    case 'ban': {
      const Dialog = MEMBER_DIALOGS[modal.kind]
      return <Dialog communityId={modal.communityId} userId={modal.userId} onClose={onClose} />
    }
    default:
      return null
  }
}
