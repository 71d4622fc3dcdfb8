import type { ReactElement } from 'react'
import {
  BanModal,
  CommunityPrivacyModal,
  CreateChannelModal,
  CreateCommunityWizard,
  DeleteChannelModal,
  FolderSettingsModal,
  InviteModal,
  KickModal,
  LeaveModal,
  NicknameModal,
  RecordingsModal,
  RulesScreeningModal,
  TimeoutModal,
} from '../core/frame/shellModules'
import { type ShellModal, useModalStore } from '../core/frame/shellStores'

const COMMUNITY_DIALOGS = { privacy: CommunityPrivacyModal, leave: LeaveModal }
const MEMBER_DIALOGS = { nickname: NicknameModal, timeout: TimeoutModal, kick: KickModal, ban: BanModal }

/** Shows the one dialog that some part of the application asked for. */
export function ModalHost() {
  const { modal, close } = useModalStore()
  // Another request of the same kind gets a dialog of its own, without what was typed into the first.
  return modal && <Dialog key={JSON.stringify(modal)} modal={modal} onClose={close} />
}

/** An element for each kind: the compiler reports one without. */
function Dialog({ modal, onClose }: { modal: ShellModal; onClose: () => void }): ReactElement {
  switch (modal.kind) {
    case 'create-community':
      return <CreateCommunityWizard start={modal.start} code={modal.code} onClose={onClose} />
    case 'invite':
      return <InviteModal communityId={modal.communityId} channelId={modal.channelId ?? null} onClose={onClose} />
    case 'create-channel': {
      const { communityId, parentId = null, type } = modal
      const place = { communityId, parentId, initialType: type, category: false }
      return <CreateChannelModal {...place} onClose={onClose} />
    }
    case 'create-category':
      return <CreateChannelModal communityId={modal.communityId} parentId={null} category onClose={onClose} />
    case 'delete-channel':
      return <DeleteChannelModal channelId={modal.channelId} onClose={onClose} />
    case 'folder-settings':
      return <FolderSettingsModal folderId={modal.folderId} focus={modal.focus} onClose={onClose} />
    case 'rules':
      return <RulesScreeningModal communityId={modal.communityId} unasked={modal.unasked} onClose={onClose} />
    case 'privacy':
    case 'leave': {
      const CommunityDialog = COMMUNITY_DIALOGS[modal.kind]
      return <CommunityDialog communityId={modal.communityId} onClose={onClose} />
    }
    case 'nickname':
    case 'timeout':
    case 'kick':
    case 'ban': {
      const MemberDialog = MEMBER_DIALOGS[modal.kind]
      return <MemberDialog communityId={modal.communityId} userId={modal.userId} onClose={onClose} />
    }
    case 'recordings': {
      const { communityId, channelId, recordingId } = modal
      return <RecordingsModal {...{ communityId, channelId, recordingId }} onClose={onClose} />
    }
  }
}
