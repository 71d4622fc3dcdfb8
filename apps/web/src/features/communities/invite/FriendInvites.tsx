/*
 * Lists the user's friends with a search field and sends the invite link to them as a direct
 * message. Friends who are already in the community get a badge instead of a button; who they are
 * is worked out from the gateway store and a question to the server. The state of each sending is
 * kept per friend and bound to one link, so a new link starts with fresh buttons. The buttons stay
 * disabled without a link.
 */
import type { Snowflake, User } from '@kelva/contract/records'
import { Avatar, Badge, Button, EmptyState, Input, joinClassNames, useToast } from '@kelva/ui'
import { useId, useMemo, useRef, useState } from 'react'
import { useMemberIdsAmong } from '../../../core/communities/communities'
import { sendDirectMessage } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { type FriendRow, friendRows } from './friendRows'

/**
 * A friend without an entry has not been sent the present link.
 */
type SendState = 'sending' | 'sent' | 'error'

interface FriendInvitesProps {
  communityId: Snowflake
  /** The link to send; null until there is one. */
  link: string | null
}

/** The user's friends, each with a button that sends them the link. */
export function FriendInvites({ communityId, link }: FriendInvitesProps) {
  const { t } = useI18nNamespace('community')
  const headingId = useId()
  const [search, setSearch] = useState('')
  const { memberIds, isUncertain } = useFriendMembers(communityId)
  const relationships = useGatewayStore((state) => state.relationships)
  const users = useGatewayStore((state) => state.users)
  // Filtering by the search text happens here too, so an empty result can mean no match or no
  // friends; the search text decides which message is shown.
  const rows = useMemo(
    () => friendRows(relationships, users, memberIds, search),
    [relationships, users, memberIds, search],
  )
  const { sendStates, send } = useSending(link)

  return (
    <section className="cinv-section">
      <h3 id={headingId} className="qv-t-label">
        {t('invite.friends')}
      </h3>
      <Input
        size="sm"
        icon="search"
        type="search"
        aria-label={t('invite.searchFriends')}
        placeholder={t('invite.searchFriends')}
        value={search}
        onChange={(event) => setSearch(event.target.value)}
      />
      {rows.length > 0 ? (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a list that scrolls has to be reachable by keyboard
        <ul className="cinv-friends" aria-labelledby={headingId} tabIndex={0}>
          {rows.map((row) => {
            // While membership is still being asked, only friends with a state keep a usable
            // button, so a failed sending can be tried again.
            const state = sendStates[row.user.id]
            return (
              <FriendItem
                key={row.user.id}
                {...row}
                state={state}
                disabled={!link || (isUncertain && !state)}
                onSend={() => void send(row.user.id)}
              />
            )
          })}
        </ul>
      ) : (
        <EmptyState
          kind={search ? 'no-search-results' : 'no-friends'}
          size={88}
          headingLevel={4}
          title={t(search ? 'invite.noMatch' : 'invite.noFriends')}
          description={null}
        />
      )}
    </section>
  )
}

interface FriendItemProps extends FriendRow {
  state: SendState | undefined
  disabled: boolean
  onSend: () => void
}

function FriendItem({ user, isMember, state, disabled, onSend }: FriendItemProps) {
  const { t } = useI18nNamespace('community')
  const name = user.displayName
  // After a failure the button looks as it did at first and can be pressed again; the toast gives
  // the reason.
  const isSent = state === 'sent'
  return (
    <li className={joinClassNames('cinv-friend', isMember && 'is-member')}>
      <Avatar person={toBasicPersonView(user)} size={32} decorative />
      <FriendName user={user} />
      {isMember ? (
        <Badge icon="check" title={t('invite.alreadyMember', { name })}>
          {t('invite.member')}
        </Badge>
      ) : (
        <Button
          size="sm"
          variant={isSent ? 'accent-soft' : 'secondary'}
          icon={isSent ? 'check' : undefined}
          loading={state === 'sending'}
          disabled={disabled || isSent}
          aria-label={t(isSent ? 'invite.sentTo' : 'invite.sendTo', { name })}
          onClick={onSend}
        >
          {t(isSent ? 'invite.sent' : 'invite.send')}
        </Button>
      )}
    </li>
  )
}

const FriendName = ({ user }: { user: User }) => (
  <span className="cinv-friend-name">
    <span className="qv-t-label qv-truncate">{user.displayName}</span>
    <span className="qv-t-caption qv-c-3 qv-truncate">@{user.username}</span>
  </span>
)

/** Which friends are in the community. The page knows some members; the server is asked about the other friends. */
function useFriendMembers(communityId: Snowflake) {
  const relationships = useGatewayStore((state) => state.relationships)
  const known = useGatewayStore((state) => state.members[communityId])
  // Sorted, so that the same friends give the same list whatever their order in the store.
  const friendIds = useMemo(
    () =>
      Object.values(relationships)
        .flatMap(({ type, user }) => (type === 'FRIEND' ? user.id : []))
        .sort(),
    [relationships],
  )
  // Joined into a string, which compares by value: a change to other members of the community does
  // not rebuild the set below.
  const knownIds = friendIds.filter((id) => known?.[id]).join()
  // One friend missing from the store is enough to ask. The question then names all friends, so
  // its list does not change as the store learns of more members.
  const isAsked = friendIds.some((id) => !known?.[id])
  const { data, isLoading } = useMemberIdsAmong(communityId, friendIds, isAsked)
  // Either source is enough to count as a member. Until the server answers, only the friends known
  // to the store are included.
  const memberIds = useMemo(() => new Set([...knownIds.split(','), ...(data ?? [])]), [knownIds, data])
  return { memberIds, isUncertain: isLoading }
}

/** Sends the link to friends, several at a time. A new link can be sent to everybody again. */
function useSending(link: string | null) {
  const errorText = useApiErrorText()
  const { toast, dismiss } = useToast()
  // The states are stored with their link, so that those of an older link can be told apart.
  const [sent, setSent] = useState<{ link: string | null; states: Record<Snowflake, SendState> }>({ link, states: {} })
  // A sending that is still running sees the link of its own render. The ref shows it which link
  // is the present one when the result arrives.
  const latestLink = useRef(link)
  latestLink.current = link

  function mark(sentLink: string, friendId: Snowflake, state: SendState) {
    // A result for an older link does not concern the present one.
    if (sentLink !== latestLink.current) return
    // Built from the latest state, because several sendings may end close together. States of
    // another link are dropped: after a new link, the first mark leaves only that friend's entry.
    setSent((now) => ({
      link: sentLink,
      states: { ...(now.link === sentLink && now.states), [friendId]: state },
    }))
  }

  async function send(friendId: Snowflake) {
    if (!link) return
    // One toast id per friend, so that a new attempt removes that friend's old error and leaves
    // those of others.
    const failure = `invite-${friendId}`
    dismiss(failure)
    mark(link, friendId, 'sending')
    try {
      await sendDirectMessage(friendId, link)
      mark(link, friendId, 'sent')
    } catch (error) {
      // Replaces the sending state, which would otherwise keep the button loading.
      mark(link, friendId, 'error')
      toast({ id: failure, tone: 'error', title: errorText(error) })
    }
  }

  // A changed link empties the states in the same render, before anything is sent with it.
  return { sendStates: sent.link === link ? sent.states : {}, send }
}
