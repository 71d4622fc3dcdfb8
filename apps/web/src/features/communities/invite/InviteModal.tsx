/*
 * Draws the invite dialog and decides which of three bodies it has. inviteChannelFor picks one
 * target channel from the store, and that id drives both useInviteLink, which obtains a link for
 * it, and the choice of body: friends and link with a target, a refusal or a skeleton without one.
 * The two sections share the one invite object of the hook, so a newly generated link reaches the
 * friend list as well.
 */
import type { Snowflake } from '@kelva/contract/records'
import { CommunityIcon, Modal, Skeleton } from '@kelva/ui'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { FriendInvites } from './FriendInvites'
import { InviteLinkSection } from './InviteLinkSection'
import { useInviteCounts } from './inviteCounts'
import { inviteChannelFor } from './inviteRules'
import { useInviteLink } from './useInviteLink'
import './invite.css'

interface InviteModalProps {
  communityId: Snowflake
  /** The channel in which the user opened the dialog. */
  channelId?: Snowflake | null
  onClose: () => void
}

/** Invites people to a community: friends by direct message, everybody else by a link. */
export function InviteModal({ communityId, channelId = null, onClose }: InviteModalProps) {
  const { t } = useI18nNamespace('community')
  const countsText = useInviteCounts()
  const community = useGatewayStore((state) => state.communities[communityId])
  // Without a target channel this tells a refusal from data still on its way: the text about
  // permission appears only once the store is ready.
  const isReady = useGatewayStore((state) => state.ready)
  const targetId = useGatewayStore((state) => inviteChannelFor(state, communityId, channelId))
  // Names the channel that was chosen, not the one asked for: when channelId is a category, this
  // is the name of the fallback channel.
  const channelName = useGatewayStore((state) => (targetId ? state.channels[targetId]?.name : undefined))
  const invite = useInviteLink(communityId, targetId)

  return (
    <Modal
      open
      className="cinv"
      title={t('invite.title', { name: community?.name ?? '' })}
      onOpenChange={(open) => !open && onClose()}
    >
      {community && (
        <div className="cinv-head">
          <CommunityIcon community={toCommunityView(community)} size={44} radius={14} />
          <span className="cinv-head-text">
            <span className="qv-t-h3 qv-truncate">{community.name}</span>
            <span className="qv-t-sm qv-c-3">
              {countsText(community)}
              {channelName && ` · ${t('invite.toChannel', { channel: channelName })}`}
            </span>
          </span>
        </div>
      )}
      {targetId ? (
        <>
          <FriendInvites communityId={communityId} link={invite.link} />
          <InviteLinkSection invite={invite} communityName={community?.name ?? ''} />
        </>
      ) : isReady ? (
        <p role="status" className="qv-c-2">
          {t('invite.noPermission')}
        </p>
      ) : (
        <Skeleton h={40} r="var(--radius-md)" />
      )}
    </Modal>
  )
}
