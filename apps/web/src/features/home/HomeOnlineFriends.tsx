/*
 * Shows the friends who are online as a row of pictures, or an invitation to find friends for
 * people who have none. The row starts with the list from the home data and changes to the
 * realtime store once that is ready. A click on a friend opens the conversation, and the context
 * menu offers the actions for that user.
 */
import type { HomeData } from '@kelva/contract/home'
import { Avatar, ContextMenu, EmptyState, Icon, useUiText } from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import { memo, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { toPersonView } from '../../core/people/relationships'
import { useOpenConversation } from '../../core/people/useOpenConversation'
import { useGatewayStore } from '../../core/realtime/store'
import { hasPage } from '../../core/routes/pages'
import { useUserMenu } from '../../shell/menus/useUserMenu'
import { ACTIVITY_KIND_ICONS } from './activeNow'
import { HomeLink } from './HomeLink'
import { type OnlineFriend, onlineFriendsSelector } from './onlineFriends'

/**
 * Limits only the pictures. With 20 friends online, 12 are drawn while the list's label still says
 * 20.
 */
const SHOWN = 12
const ADD_FRIENDS = '/friends?tab=add'

/** The friends who are online: a click opens the conversation. */
export function HomeOnlineFriends({ data }: { data: HomeData }) {
  const { t } = useTranslation('home')
  const isReady = useGatewayStore((state) => state.ready)
  // `onlineFriendsSelector` makes a selector. Memoising it gives the store the same one on each
  // render of this list.
  const live = useGatewayStore(useMemo(onlineFriendsSelector, []))
  // Once the store is ready its list counts even when it is empty; the server's list is not used
  // again as a fallback.
  const friends = isReady ? live : data.onlineFriends
  return (
    <ul className="qv-card home-friends" aria-label={t('online.label', { count: friends.length })}>
      {friends.length === 0 && <li className="home-friends-none qv-t-sm qv-c-3">{t('online.none')}</li>}
      {friends.slice(0, SHOWN).map(({ user, presence }) => (
        <li key={user.id}>
          <Friend user={user} presence={presence} />
        </li>
      ))}
      {hasPage(ADD_FRIENDS) && (
        <li>
          <Link to={ADD_FRIENDS} className="home-friend">
            <span className="home-friend-add">
              <Icon name="invite" size={22} />
            </span>
            <span className="home-friend-name">{t('online.add')}</span>
          </Link>
        </li>
      )}
    </ul>
  )
}

/**
 * Memoised, so a change to one friend need not redraw the others whose `user` and `presence`
 * stayed the same objects.
 */
const Friend = memo(function Friend({ user, presence }: OnlineFriend) {
  const { t } = useTranslation('home')
  const uiText = useUiText()
  const userMenu = useUserMenu()
  const openConversation = useOpenConversation()
  const button = useRef<HTMLButtonElement>(null)
  const person = toPersonView(user, presence)
  // Only the first activity is told. Without one, the status text comes from the presence and the
  // picture has neither an activity icon nor a tooltip.
  const [activity] = presence.activities
  const icon = activity && ACTIVITY_KIND_ICONS[activity.type]
  const status = activity ? activityText(uiText, activity) : t(`status.${presence.status}`)
  // The items are made by a function, so `button.current` is read when they are asked for and not
  // during the first render, when it is still null.
  return (
    <ContextMenu label={user.displayName} items={() => userMenu(user.id, { user, anchor: button.current })}>
      <button
        ref={button}
        type="button"
        className="home-friend"
        aria-label={t('online.message', { name: user.displayName, status })}
        title={activity && status}
        onClick={() => void openConversation(user.id)}
      >
        <span className="home-friend-picture">
          <Avatar person={person} size={52} status={person.status ?? 'online'} decorative />
          {icon && (
            <span className="home-friend-activity">
              <Icon name={icon} size={12} />
            </span>
          )}
        </span>
        <span className="home-friend-name">{user.displayName}</span>
      </button>
    </ContextMenu>
  )
})

/** Shown instead of the friends while there are none. */
export function HomeFriendFinder() {
  const { t } = useTranslation('home')
  return (
    <div className="qv-card">
      <EmptyState
        kind="no-friends"
        size={120}
        title={t('newUser.friendsTitle')}
        description={t('newUser.friendsBody')}
        action={
          <HomeLink to={ADD_FRIENDS} icon="invite" primary>
            {t('newUser.findFriends')}
          </HomeLink>
        }
      />
    </div>
  )
}
