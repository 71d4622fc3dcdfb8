/*
 * Cuts a home page down to the channels that the previewed roles may view. Each entry is judged by
 * the channel it belongs to: lists lose entries, single items become null. The given page is not
 * changed.
 */
import type { CommunityHome } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { isPreviewingRoles, selectHasChannelPermission } from '../core/realtime/permissions'
import type { GatewayState } from '../core/realtime/store'

/** A community's home page as the previewed roles would see it; without a preview, the page as it is. */
export function filterHomeForRolePreview(
  state: GatewayState,
  communityId: Snowflake,
  home: CommunityHome,
): CommunityHome {
  // Returning the same object keeps its identity for callers that compare by reference.
  if (!isPreviewingRoles(state, communityId)) return home
  const sees = (channelId: Snowflake) => selectHasChannelPermission(state, channelId, 'VIEW_CHANNEL')
  const { announcement, upcomingEvent } = home
  // An event without a channel has nothing to check and stays. Private threads go whatever their
  // channel allows; other threads are judged by their parent, or by parentId when no parent came
  // along.
  return {
    ...home,
    featured: home.featured.filter(({ channel }) => sees(channel.id)),
    announcement: announcement && sees(announcement.channel.id) ? announcement : null,
    voiceRooms: home.voiceRooms.filter(({ channel }) => sees(channel.id)),
    upcomingEvent: upcomingEvent?.channelId && !sees(upcomingEvent.channelId) ? null : upcomingEvent,
    popular: home.popular.filter(
      ({ thread, parent }) => thread.type !== 'THREAD_PRIVATE' && sees(parent?.id ?? thread.parentId),
    ),
    media: home.media.filter(({ channelId }) => sees(channelId)),
  }
}
