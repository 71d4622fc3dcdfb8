/*
 * Shows a channel's name and topic over an empty state, with the community's member list at the
 * side, for channel types that have no view of their own. The top bar's member toggle and the
 * aside share the open state from useMembersAside, so either can close the list and the other
 * follows.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { EmptyState, Topbar } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { channelIcon } from '../../../core/communities/channelIcons'
import { useMembersAside } from '../../../core/frame/layoutState'
import { NotificationBell } from '../../../shell/NotificationBell'
import { ShellAside } from '../../../shell/ShellAside'
import { ChannelNotificationPopover } from '../../notifications'
import { MemberAside } from '../members/MemberAside'

/** A channel that can only show its name, such as a category opened by its address. */
export function ChannelPlaceholder({ channel, communityId }: { channel: Channel; communityId: Snowflake }) {
  const { t } = useTranslation('shell')
  const { open, setOpen } = useMembersAside()
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={channel.name}>
        <Topbar
          icon={channel.type === 'CATEGORY' ? 'text-channel' : channelIcon(channel.type)}
          title={channel.name}
          description={channel.topic}
          membersOn={open}
          onToggleMembers={setOpen}
          wrapAction={(id, control) => {
            // Decides what becomes of each control in the top bar: notifications and inbox are
            // replaced by their own components, and members keeps the control it was given.
            if (id === 'notifications')
              return <ChannelNotificationPopover channelId={channel.id} communityId={communityId} />
            if (id === 'inbox') return <NotificationBell />
            // For any other id this gives false, which React renders as nothing, so controls that
            // make no sense here are left out.
            return id === 'members' && control
          }}
          actionLabels={{ inbox: t('notifications:bell') }}
        />
        <div className="ch-center">
          <EmptyState kind="no-messages" />
        </div>
      </main>
      <ShellAside open={open} onOpenChange={setOpen} label={t('members.title')}>
        <MemberAside communityId={communityId} />
      </ShellAside>
    </>
  )
}
