/*
 * Lists friends who are doing something at the moment, each with their activity, a click target
 * for the profile card and a button that opens the conversation. The relationships, users and
 * presences are passed in, and the list is worked out again only when one of them changes. The
 * heading counts all these friends, although only the first ones get a row. Without any, a short
 * text takes the place of the list.
 */
import { Avatar, IconButton, MemberActivityLine } from '@kelva/ui'
import { useId, useMemo } from 'react'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { type FriendWithPresence, friendsWithActivity } from '../../../core/people/friendLists'
import { useOpenConversation } from '../../../core/people/useOpenConversation'
import type { RelatedPeople } from '../../../core/people/useRelatedPeople'
import { selectPersonView } from '../../../core/realtime/views'
import { useI18nNamespace } from '../../../core/texts/i18n'

/**
 * Limits the rows and not the count: with 12 active friends, the caption says 12 and 8 rows
 * appear.
 */
const SHOWN_FRIENDS = 8

/** Friends with a current activity, beside the lists. */
export function ActiveNowAside({ people }: { people: RelatedPeople }) {
  const { t } = useI18nNamespace('social')
  const { relationships, users, presences } = people
  // Asks for the friends without a limit, since a shortened list would make the count above the
  // rows wrong.
  const friends = useMemo(
    () => friendsWithActivity(relationships, users, presences, Number.POSITIVE_INFINITY),
    [relationships, users, presences],
  )
  return (
    <aside className="qv-panel qv-aside friends-active" aria-label={t('active.title')}>
      <h2 className="qv-t-h3">{t('active.title')}</h2>
      {friends.length > 0 ? (
        <>
          <p className="qv-t-caption qv-c-3">{t('active.count', { count: friends.length })}</p>
          <ul>
            {friends.slice(0, SHOWN_FRIENDS).map((friend) => (
              <ActiveFriend key={friend.user.id} friend={friend} />
            ))}
          </ul>
        </>
      ) : (
        <div className="friends-active-none">
          <p className="qv-t-label">{t('active.emptyTitle')}</p>
          <p className="qv-t-sm qv-c-3">{t('active.emptyBody')}</p>
        </div>
      )}
    </aside>
  )
}

function ActiveFriend({ friend: { user, presence } }: { friend: FriendWithPresence }) {
  const { t } = useI18nNamespace('social')
  // The aria-label replaces the content of the button for screen readers, so the activity line is
  // tied to it by this id as its description.
  const lineId = useId()
  const openConversation = useOpenConversation()
  // The view looks presences up by user id, so the one presence is wrapped in a small map, or an
  // empty one if there is none.
  const person = selectPersonView({ presences: presence ? { [user.id]: presence } : {} }, user)
  // The first activity may be the custom status.
  const activity = presence?.activities.find(({ type }) => type !== 'custom')
  const name = user.displayName
  return (
    <li className="friends-row">
      <button
        type="button"
        className="friends-person"
        aria-label={t('friends.openProfile', { name })}
        aria-describedby={lineId}
        onClick={(event) => toggleProfilePopover(user.id, event.currentTarget, null, 'left')}
      >
        <Avatar person={person} size={36} status={person.status ?? 'online'} decorative />
        <span className="friends-person-text">
          <b className="qv-truncate">{name}</b>
          <span id={lineId} className="friends-line qv-truncate">
            {activity && <MemberActivityLine activity={{ detail: null, startedAt: null, ...activity }} />}
          </span>
        </span>
      </button>
      <div className="friends-actions">
        <IconButton
          size="sm"
          icon="messages"
          label={t('friends.message', { name })}
          onClick={() => openConversation(user.id)}
        />
      </div>
    </li>
  )
}
