/*
 * Offers the actions of a conversation's header in two shapes, a row of buttons and a single menu
 * for phones. Both take their list from `useHeaderActions`, so an action added there appears in
 * both. The control for the pinned messages is passed in ready-made and stays mounted in either
 * shape.
 */
import type { DmChannel } from '@kelva/contract/records'
import { IconButton, type IconName, Menu } from '@kelva/ui'
import { type ReactElement, useRef } from 'react'
import type { Aside } from '../../../core/frame/layoutState'
import { openAddToGroupDm } from '../../../core/frame/shellStores'
import type { FriendActions } from '../../../core/people/useFriendActions'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface ConversationActionsProps {
  conversation: DmChannel
  /** The control of the pinned messages, with what it opens. */
  pins: ReactElement
  friendship: FriendActions
  aside: Aside
}

/**
 * The `id` serves as the React key in the row, so it has to be unique within the list.
 */
interface HeaderAction {
  id: 'friend' | 'add' | 'panel'
  icon: IconName
  label: string
  active?: boolean
  onSelect: () => void
}

/** The header's buttons besides the pinned messages, in their order. */
function useHeaderActions({ conversation, friendship, aside }: ConversationActionsProps): HeaderAction[] {
  const { t } = useI18nNamespace('social')
  const isGroup = conversation.type === 'GROUP_DM'
  // An action that does not apply leaves `false` in its place, which the filter at the end removes
  // without disturbing the order.
  const actions: (HeaderAction | false)[] = [
    friendship.canBefriend && {
      id: 'friend',
      icon: 'friends',
      label: friendship.befriendLabel,
      onSelect: () => void friendship.befriend(),
    },
    isGroup && {
      id: 'add',
      icon: 'invite',
      label: t('group.addPeople'),
      onSelect: () => openAddToGroupDm(conversation.id),
    },
    {
      id: 'panel',
      icon: isGroup ? 'members' : 'panel-right',
      label: t(isGroup ? 'group.membersToggle' : 'dm.profileToggle'),
      active: aside.open,
      // Flips the value from this render; the same value marks the action as active.
      onSelect: () => aside.setOpen(!aside.open),
    },
  ]
  return actions.filter((action) => action !== false)
}

export function ConversationActions(props: ConversationActionsProps) {
  return (
    <>
      {props.pins}
      {useHeaderActions(props).map(({ id, onSelect, ...button }) => (
        <IconButton key={id} {...button} onClick={onSelect} />
      ))}
    </>
  )
}

/** On phones the actions share one menu. */
export function MobileConversationActions(props: ConversationActionsProps) {
  const { t } = useI18nNamespace('social')
  const pins = useRef<HTMLDivElement>(null)
  // `active` is taken out here, so the menu's entries do not show whether the panel is open. The
  // panel of a direct conversation also gets the profile icon in place of 'panel-right'.
  const others = useHeaderActions(props).map(({ active, ...action }) => ({
    ...action,
    icon: action.icon === 'panel-right' ? ('profile' as const) : action.icon,
  }))
  return (
    <>
      <Menu
        align="end"
        label={t('dm.moreActions')}
        items={[
          {
            id: 'pins',
            icon: 'pin',
            label: t('dm.pinsMenu'),
            // Opens the pinned messages by clicking the first button inside the hidden control;
            // without one, nothing happens.
            onSelect: () => pins.current?.querySelector('button')?.click(),
          },
          ...others,
        ]}
      >
        <IconButton icon="more" label={t('dm.moreActions')} />
      </Menu>
      {/* The control stays in place, out of sight: what it opens belongs to it. */}
      <div ref={pins} className="qv-topbar-overflow">
        {props.pins}
      </div>
    </>
  )
}
