/*
 * Shows a thread's title and state along with the buttons for following, muting, resizing and
 * leaving it. The `mode` and the room's width decide together which buttons appear and whether
 * they are reduced to icons. Changes go through the thread store inside `run`, whose busy flag
 * disables the follow and mute buttons meanwhile. The rename and delete dialogs hang on one piece
 * of state, so at most one of them is open.
 */
import type { Channel, Snowflake, Thread } from '@kelva/contract/records'
import {
  AvatarStack,
  Badge,
  Button,
  Icon,
  IconButton,
  type IconName,
  isCompactBreakpoint,
  Menu,
  Tooltip,
} from '@kelva/ui/index'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { threadPath } from '../../../core/communities/threadPath'
import { useRoomBreakpoint } from '../../../core/frame/layoutState'
import { toBasicPersonView } from '../../../core/realtime/views'
import { useCloseTo } from '../../../core/routes/useAddress'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { RenameThreadDialog } from './RenameThreadDialog'
import type { ThreadMode } from './ThreadView'
import { useThreadStore } from './threadStore'
import { useThreadActions } from './useThreadActions'

/**
 * The upper limit of people handed to the avatar stack, which has a smaller `max` of its own.
 */
const SHOWN_PEOPLE = 8

export interface ThreadPartProps {
  communityId: Snowflake
  parent: Channel
  thread: Thread
  mode: ThreadMode
}

/** The head of a thread: where it belongs, who follows it, and what can be done with it. */
export function ThreadHeader({ communityId, parent, thread, mode }: ThreadPartProps) {
  const { t } = useTranslation('threads')
  const navigate = useNavigate()
  const isCompact = isCompactBreakpoint(useRoomBreakpoint())
  // The setter is passed to `useThreadActions`, so that hook can open either dialog from outside
  // this component.
  const [dialog, setDialog] = useState<'rename' | 'delete' | null>(null)
  const { isBusy, run, menu, remove } = useThreadActions({ communityId, parent, thread, mode }, setDialog)
  const { id, name, type, locked, archived, me } = thread
  const closeTo = useCloseTo()
  const toParent = () => closeTo(`/c/${communityId}/${parent.id}`)
  // Replacing the history entry keeps the back button from stepping through each change of size.
  const show = (full: boolean) => navigate(threadPath(communityId, parent.id, id, { full }), { replace: true })
  // The name needs the room; the line in place of the message box shows the rest.
  const isNarrow = mode === 'panel' || isCompact
  // Being private outranks the mode, so a private thread shows the lock even when it is displayed
  // as a post.
  const icon: IconName = type === 'THREAD_PRIVATE' ? 'lock' : mode === 'post' ? 'forum' : 'thread'
  // Only actions are taken from the store here, so no subscription is needed; the shown state
  // comes from the `thread` prop.
  const store = useThreadStore.getState()
  // Without `me` the button reads as "join", but it is disabled because it is not known whether
  // the user follows the thread.
  const follow: { icon: IconName; label: string } = me?.joined
    ? { icon: 'check', label: t('follow.leave') }
    : { icon: 'plus', label: t('follow.join') }
  const toggleFollow = () => run(() => (me?.joined ? store.leave(id) : store.join(id)))

  // The native title is switched off because the tooltip already shows the label. `props` is
  // spread last, so it can override what stands before it.
  const action = (actionIcon: IconName, label: string, onClick: () => void, props = {}) => (
    <Tooltip content={label}>
      <IconButton icon={actionIcon} label={label} nativeTitle={false} onClick={onClick} {...props} />
    </Tooltip>
  )
  // A thread that is both locked and archived shows two badges on a wide head but only the lock
  // icon on a narrow one. A panel has expand and close buttons, while the other modes have a back
  // button; collapsing is offered only in `full` mode with enough room.
  return (
    <header className="qv-topbar thread-head">
      {mode !== 'panel' && action('back', t('header.backTo', { name: parent.name }), toParent)}
      <div className="thread-title">
        <Icon name={icon} size={18} />
        <h1 className="qv-truncate" title={name}>
          {name}
        </h1>
        {locked && isNarrow ? (
          <span role="img" aria-label={t('state.locked')} title={t('state.locked')}>
            <Icon name="lock" size={16} />
          </span>
        ) : (
          locked && <Badge icon="lock">{t('state.locked')}</Badge>
        )}
        {archived && !(locked && isNarrow) && <Badge>{t('state.archived')}</Badge>}
      </div>
      <div className="qv-topbar-acts">
        {mode !== 'panel' && !isCompact && <Participants thread={thread} />}
        {isNarrow ? (
          action(follow.icon, follow.label, toggleFollow, { active: me?.joined ?? false, disabled: isBusy || !me })
        ) : (
          <Button
            variant={me?.joined ? 'secondary' : 'accent-soft'}
            size="sm"
            icon={follow.icon}
            disabled={isBusy || !me}
            onClick={toggleFollow}
          >
            {follow.label}
          </Button>
        )}
        {action(
          me?.muted ? 'bell-off' : 'bell',
          t(me?.muted ? 'mute.off' : 'mute.on'),
          () => run(() => store.setMuted(id, !me?.muted), t(me?.muted ? 'mute.offDone' : 'mute.onDone')),
          { active: me?.muted ?? false, disabled: isBusy },
        )}
        <Menu items={menu} align="end" label={t('header.more')}>
          <IconButton icon="more" label={t('header.more')} />
        </Menu>
        {mode === 'panel' && action('fullscreen', t('header.expand'), () => show(true))}
        {mode === 'full' && !isCompact && action('panel-right', t('header.collapse'), () => show(false))}
        {mode === 'panel' && action('close', t('header.close'), toParent)}
      </div>
      {dialog === 'rename' && <RenameThreadDialog thread={thread} onClose={() => setDialog(null)} />}
      {dialog === 'delete' && (
        <AsyncConfirmDialog
          title={t(mode === 'post' ? 'actions.deletePost' : 'actions.delete')}
          description={t('actions.deleteBody', { name })}
          confirmLabel={t('actions.deleteConfirm')}
          destructive
          errorText={t('actions.failed')}
          onConfirm={remove}
          onClose={() => setDialog(null)}
        />
      )}
    </header>
  )
}

/**
 * Loads the members when they are first needed and draws nothing until they have arrived. The
 * spoken label uses `memberCount` from the thread, since the avatars show just a few of the
 * people.
 */
function Participants({ thread }: { thread: Thread }) {
  const { t } = useTranslation('threads')
  const list = useThreadStore((state) => state.members[thread.id])
  // Undefined means not loaded yet, while an empty list is an answer. Treating both alike would
  // request the members of an empty thread again.
  const isUnknown = list === undefined
  useEffect(() => {
    // The effect depends on the id as well, so switching to another unloaded thread starts a load
    // even though `isUnknown` stays true.
    if (isUnknown) void useThreadStore.getState().loadMembers(thread.id)
  }, [thread.id, isUnknown])
  if (!list || list.users.length === 0) return null
  return (
    <span className="thread-people" role="img" aria-label={t('header.participants', { count: thread.memberCount })}>
      <AvatarStack
        people={list.users.slice(0, SHOWN_PEOPLE).map((user) => toBasicPersonView(user))}
        size={22}
        max={3}
      />
    </span>
  )
}
