/*
 * Draws one person of the friend lists: a button that opens their profile card, a line about them
 * and the actions for them. The type of the relationship decides most of it, as friends get their
 * status and activity, while requests and blocked people get a fixed line and their own buttons.
 * The same menu serves the row's context menu and, for friends, the button with more actions. The
 * actions of a row share one busy state.
 */
import type { UserPresence } from '@kelva/contract/records'
import {
  Avatar,
  Button,
  ContextMenu,
  type DropdownMenuProps,
  IconButton,
  type IconName,
  MemberActivityLine,
  Menu,
  PresenceLabel,
} from '@kelva/ui'
import { memo, type ReactNode, useId, useMemo } from 'react'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import type { FriendEntry } from '../../../core/people/friendLists'
import { useFriendActions } from '../../../core/people/useFriendActions'
import { useOpenConversation } from '../../../core/people/useOpenConversation'
import { selectPersonView } from '../../../core/realtime/views'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useUserMenu } from '../../../shell/menus/useUserMenu'

interface FriendRowProps extends Omit<FriendEntry, 'since'> {
  /**
   * Just this person's presence and not the whole map, so that memo can skip the rows of others
   * when one presence changes.
   */
  presence: UserPresence | undefined
  /** The row's number in the list, from 1, since not every row is rendered. */
  position: number
  /**
   * The length of the whole list. Together with the position it lets screen readers say "3 of 200"
   * when only some of the rows exist in the page.
   */
  listSize: number
}

/** One person of the lists, with the user's actions for them. */
export const FriendRow = memo(function FriendRow(props: FriendRowProps) {
  const { user, type, presence, mutualCommunityCount = 0, position, listSize } = props
  const { t } = useI18nNamespace('social')
  const userMenu = useUserMenu()
  const lineId = useId()
  // Wraps the single presence in a map, since the view looks it up by user id. The memo keeps the
  // view while user and presence stay the same objects.
  const person = useMemo(
    () => selectPersonView({ presences: presence ? { [user.id]: presence } : {} }, user),
    [user, presence],
  )
  const name = user.displayName
  // The entries are built by a function that the menu component calls, so rendering a row doesn't
  // build them.
  const menu = { label: t('menu.label', { name }), items: () => userMenu(user.id, { user }) }
  // A missing count has become 0 above, which hides the text just as a real 0 does.
  const showsMutual = type === 'FRIEND' && mutualCommunityCount > 0

  return (
    <ContextMenu {...menu}>
      <div role="listitem" aria-posinset={position} aria-setsize={listSize} className="friends-row">
        <button
          type="button"
          className="friends-person"
          aria-label={t('friends.openProfile', { name })}
          aria-describedby={lineId}
          onClick={(event) => toggleProfilePopover(user.id, event.currentTarget, null, 'right')}
        >
          <Avatar person={person} size={40} status={type === 'BLOCKED' ? null : person.status} decorative />
          <span className="friends-person-text">
            <span className="friends-person-names">
              <b className="qv-truncate">{name}</b>
              <span className="friends-handle qv-truncate">
                @{user.username}
                {showsMutual && ` · ${t('dm.mutualCommunities', { count: mutualCommunityCount })}`}
              </span>
            </span>
            <span id={lineId} className="friends-line qv-truncate">
              <PersonLine type={type} presence={presence} person={person} />
            </span>
          </span>
        </button>
        <RowActions user={user} type={type} menu={menu} />
      </div>
    </ContextMenu>
  )
})

/**
 * Covers the types other than 'FRIEND'. PersonLine indexes it after ruling that one out, so the
 * compiler objects if a new type has no line here.
 */
const REQUEST_LINES = {
  PENDING_IN: 'friends.incoming',
  PENDING_OUT: 'friends.outgoing',
  BLOCKED: 'friends.blockedLabel',
} as const

/** All other statuses count as online. */
const QUIETER_STATUSES: ReadonlySet<string> = new Set(['idle', 'dnd', 'offline', 'invisible'])

type PersonLineProps = Pick<FriendRowProps, 'type' | 'presence'> & { person: ReturnType<typeof selectPersonView> }

/** The relationship to the person, or else their activity. */
function PersonLine({ type, presence, person: { status, activity } }: PersonLineProps): ReactNode {
  const { t } = useI18nNamespace('social')
  if (type !== 'FRIEND') return t(REQUEST_LINES[type])
  // The presence or its custom status may be missing; the empty object then leaves both parts
  // undefined.
  const { emoji, text } = presence?.customStatus ?? {}
  // A custom activity is shown through the custom status instead. Empty parts are dropped, so an
  // emoji without text gives only the emoji, and with neither the result is an empty string, which
  // counts as no activity below.
  const doing =
    activity && activity.type !== 'custom' ? (
      <MemberActivityLine activity={activity} />
    ) : (
      [emoji, text].filter(Boolean).join(' ')
    )
  // An offline person shows only their status, even if a custom status is still known.
  if (status !== 'offline' && doing) {
    return (
      <>
        <PresenceLabel status={status} />
        {doing}
      </>
    )
  }
  // Reached by friends who are offline or have nothing to show. 'idle' gives 'status.idle', while
  // a missing or unlisted status gives 'status.online'.
  return t(`status.${status && QUIETER_STATUSES.has(status) ? status : 'online'}`)
}

interface RowActionsProps extends Pick<FriendEntry, 'user' | 'type'> {
  menu: Pick<DropdownMenuProps, 'label' | 'items'>
}

/**
 * Each relationship type has its own set of buttons, and at most one of the blocks below applies.
 * Declining a request and cancelling one's own both use endRequest.
 */
function RowActions({ user, type, menu }: RowActionsProps) {
  const { t } = useI18nNamespace('social')
  const { befriend, endRequest, unblock } = useFriendActions(user)
  const openConversation = useOpenConversation()
  // One busy state for the whole row, so accepting a request also marks the decline button as
  // disabled. That mark alone doesn't stop clicks; they still reach run.
  const { isBusy, run } = useOneAtATime()
  const name = user.displayName

  // A disabled button would lose the focus.
  const button = (icon: IconName, label: string, action: () => Promise<void>) => (
    <IconButton icon={icon} label={label} aria-disabled={isBusy} onClick={() => run(action)} />
  )
  return (
    <div className="friends-actions">
      {type === 'FRIEND' && (
        <>
          {button('messages', t('friends.message', { name }), () => openConversation(user.id))}
          {button('phone', t('friends.callName', { name }), () => openConversation(user.id, { call: 'voice' }))}
          <Menu {...menu} align="end">
            <IconButton icon="more" label={t('menu.moreFor', { name })} disabled={isBusy} />
          </Menu>
        </>
      )}
      {type === 'PENDING_IN' && (
        <>
          {button('check', t('friends.accept', { name }), befriend)}
          {button('close', t('friends.decline', { name }), endRequest)}
        </>
      )}
      {type === 'PENDING_OUT' && button('close', t('friends.cancel', { name }), endRequest)}
      {type === 'BLOCKED' && (
        <Button variant="secondary" size="sm" loading={isBusy} onClick={() => run(unblock)}>
          {t('friends.unblock')}
        </Button>
      )}
    </div>
  )
}
