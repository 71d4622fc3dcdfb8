/*
 * Draws the preview of a report's subject, with one component for each kind of target. The target
 * carries what the opener of the dialog knew, and the gateway store fills gaps such as a channel
 * name, a member count or an avatar. Because the store is read through selectors, an entry may be
 * missing, and each component has a fallback for that or leaves the detail out.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, CommunityIcon, Icon } from '@kelva/ui'
import {
  type ReportedCommunity,
  type ReportedUser,
  type ReportTarget,
  reportCommunityId,
} from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { ModerationMarkdownScope } from '../parts/ModerationMarkdownScope'
import { ModerationMessagePreview } from '../parts/ModerationMessagePreview'
import { messageAuthorRef } from '../parts/people'
import { useModerationI18n } from '../parts/texts'

/** Shows what will be reported, so that nobody reports the wrong thing. */
export function ReportedTarget({ target }: { target: ReportTarget }) {
  // There is no default case: a new kind in `ReportTarget` needs its own branch here, or the
  // function returns undefined.
  switch (target.kind) {
    case 'message':
      return <ReportedMessage target={target} />
    case 'community':
      return <Community community={target.community} />
    case 'user':
      return <Person user={target.user} communityId={target.communityId ?? null} />
  }
}

function ReportedMessage({ target }: { target: Extract<ReportTarget, { kind: 'message' }> }) {
  const { t } = useModerationI18n()
  const { message } = target
  const storedName = useGatewayStore((state) => state.channels[message.channelId]?.name)
  // The name given with the target wins over the stored one. If neither exists, the channel line
  // is left out.
  const channelName = target.channelName ?? storedName
  // A message without an author is shown as a webhook's. For an author who is not a bot the
  // expression may yield `false`, which `badge || undefined` below turns into no badge.
  const badge = message.author ? message.author.bot && t('preview.bot') : t('preview.webhook')
  return (
    <>
      {channelName && (
        <p className="mod-reported-channel qv-t-caption qv-c-3">
          <Icon name="text-channel" size={14} />
          {channelName}
        </p>
      )}
      <ModerationMarkdownScope communityId={reportCommunityId(target)} links={false}>
        <ModerationMessagePreview
          author={messageAuthorRef(message, t('preview.webhook'))}
          authorBadge={badge || undefined}
          createdAt={message.createdAt}
          editedAt={message.editedAt}
          content={message.content}
          attachments={message.attachments}
        />
      </ModerationMarkdownScope>
    </>
  )
}

function Community({ community }: { community: ReportedCommunity }) {
  const { t } = useModerationI18n()
  const stored = useGatewayStore((state) => state.communities[community.id])
  // `??` keeps a count of 0 that came with the target, and the `typeof` test below shows it as
  // well. The line disappears when neither source has a number.
  const memberCount = community.memberCount ?? stored?.memberCount
  // Image and art are resolved separately, so one may come from the target and the other from the
  // store. The result replaces any `icon` of the community, because it is written after the
  // spread.
  const icon = {
    src: community.iconUrl ?? stored?.iconUrl ?? null,
    art: community.iconArt ?? stored?.iconArt ?? null,
  }
  return (
    <div className="mod-subject">
      <CommunityIcon community={{ ...community, icon }} size={40} radius={12} />
      <div className="mod-subject-text">
        <div className="qv-t-label">{community.name}</div>
        {typeof memberCount === 'number' && (
          <div className="qv-t-caption qv-c-3">{t('preview.members', { count: memberCount })}</div>
        )}
      </div>
    </div>
  )
}

function Person({ user, communityId }: { user: ReportedUser; communityId: Snowflake | null }) {
  const { t } = useModerationI18n()
  // Looks among the known users first, then among the members of the community where the person
  // was met. Without a community the second lookup is skipped.
  const stored = useGatewayStore(
    (state) => state.users[user.id] ?? (communityId ? state.members[communityId]?.[user.id]?.user : undefined),
  )
  // Fields of the target override stored ones, and spreading an undefined `stored` adds nothing.
  // The `null` defaults apply where the merged value is undefined.
  const { displayName, username, avatarUrl = null, avatarArt = null } = { ...stored, ...user }
  // Asks the store a second time because an empty or null `displayName` in the target has already
  // overridden the stored one in the merge. A target of just `{ id: '7' }` shows the stored name,
  // or `unknownUser` if there is none.
  const name = displayName || stored?.displayName || t('unknownUser')
  const person = { id: user.id, name, avatar: { src: avatarUrl, art: avatarArt } }
  return (
    <div className="mod-subject">
      <Avatar person={person} size={40} decorative />
      <div className="mod-subject-text">
        <div className="qv-t-label">{name}</div>
        {username && <div className="qv-t-caption qv-c-3">@{username}</div>}
      </div>
    </div>
  )
}
