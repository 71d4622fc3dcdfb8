/*
 * Shows a group's side panel: its settings, its members, and the buttons to add people and to
 * leave. The member list is computed from the conversation together with the store's people and
 * presences, with the user placed first. Its context menu works in two steps: an event on the list
 * first notes the row it came from, then the menu is built for the person in that row.
 */
import type { DmChannel } from '@kelva/contract/records'
import { Button, ContextMenu, cleanMenuEntries, MemberList, type PersonEvent, useToast } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { type SyntheticEvent, useMemo, useRef } from 'react'
import { WatchedSection } from '../../../core/frame/shellModules'
import { openAddToGroupDm, toggleProfilePopover } from '../../../core/frame/shellStores'
import { freshUser, GROUP_DM_SEATS, removeGroupRecipient, useSocialErrorText } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectPersonView } from '../../../core/realtime/views'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useUserMenu } from '../../../shell/menus/useUserMenu'
import { useCloseDm } from '../../../shell/useCloseDm'
import { GroupSettings } from './GroupSettings'

interface GroupDmAsideProps {
  conversation: DmChannel
  title: string
}

/** A group's name and picture, its people, and the buttons to invite and to leave. */
export function GroupDmAside({ conversation, title }: GroupDmAsideProps) {
  const { t } = useI18nNamespace('social')
  const { requestClose, dialog } = useCloseDm()
  // The seats are compared with the recipients, which do not include the user. That is why the
  // text for a full group adds one: with 9 seats, 9 recipients fill the group and the text says
  // 10.
  const isFull = conversation.recipients.length >= GROUP_DM_SEATS
  return (
    <aside className="qv-panel qv-aside dm-aside" aria-label={t('group.panel')}>
      <GroupSettings conversation={conversation} title={title} />
      <GroupMembers conversation={conversation} />
      <WatchedSection channelId={conversation.id} />
      <div className="dm-aside-actions">
        <Button
          variant="secondary"
          size="sm"
          icon="invite"
          disabled={isFull}
          onClick={() => openAddToGroupDm(conversation.id)}
        >
          {t('group.addPeople')}
        </Button>
        {isFull && <p className="qv-t-caption qv-c-3">{t('group.full', { count: GROUP_DM_SEATS + 1 })}</p>}
        <Button variant="danger-ghost" size="sm" icon="logout" onClick={() => requestClose(conversation)}>
          {t('group.leave')}
        </Button>
      </div>
      {dialog}
    </aside>
  )
}

const openPerson = (person: PersonView, event: PersonEvent) =>
  toggleProfilePopover(person.id, event.currentTarget, null, 'left')

function GroupMembers({ conversation }: { conversation: DmChannel }) {
  const { t } = useI18nNamespace('social')
  const { recipients, ownerId } = conversation
  const me = useGatewayStore((state) => state.me)
  const users = useGatewayStore((state) => state.users)
  const presences = useGatewayStore((state) => state.presences)
  // Recomputed when any store slice it reads changes, so names and presences in the list stay
  // current.
  const groups = useMemo(() => {
    const people = recipients.map((user) => selectPersonView({ presences }, freshUser(users, user)))
    // The user is not among the recipients and is put in front here, labelled as "you". Until the
    // store knows the user, the list and its count hold the others alone.
    if (me) people.unshift(selectPersonView({ presences }, me, { nickname: t('group.you', { name: me.displayName }) }))
    // The crown goes to whoever has the owner's id, which may be the user.
    const members = people.map((person) => ({ person, crown: person.id === ownerId, bot: person.bot }))
    return [{ id: 'members', label: t('group.members'), count: members.length, members }]
  }, [recipients, ownerId, me, users, presences, t])

  // A ref rather than state: it is written by an event and read when the menu asks for its items,
  // and needs no render in between.
  const pointed = useRef<HTMLElement | null>(null)
  // Runs in the capture phase, before the surrounding ContextMenu hears of the event, so the row
  // is known by the time the items are built.
  function rememberRow(event: SyntheticEvent) {
    // The event may start on an avatar or a text inside the row, so the search goes upwards.
    // Between rows it yields null.
    pointed.current = (event.target as Element).closest<HTMLElement>('.qv-member')
    // A context menu event outside a row goes on to the lines below, which stop it: there is no
    // person to build a menu for. Other events pass on untouched.
    if (pointed.current || event.type !== 'contextmenu') return
    event.preventDefault()
    event.stopPropagation()
  }
  const memberMenu = useMemberMenu(conversation)
  return (
    <ContextMenu items={() => memberMenu(pointed.current)} label={t('group.members')}>
      <div className="dm-members" onPointerDownCapture={rememberRow} onContextMenuCapture={rememberRow}>
        <MemberList groups={groups} onMemberClick={openPerson} />
      </div>
    </ContextMenu>
  )
}

/** The person's usual menu; the owner of the group can also send them away. */
function useMemberMenu({ id, ownerId }: DmChannel) {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const userMenu = useUserMenu()
  return (anchor: HTMLElement | null) => {
    // The row carries the id as a data attribute. Without a row or an id the menu has no entries.
    const userId = anchor?.dataset.userId
    if (!userId) return []
    // Read at the moment of opening instead of subscribed to, so the menu sees current people
    // without rendering the list for it.
    const { me, users } = useGatewayStore.getState()
    // The condition leaves false in the list for anyone but the owner, and for the owner's own
    // row. The separator may then have nothing behind it.
    return cleanMenuEntries([
      ...userMenu(userId, { user: users[userId], anchor }),
      '-',
      ownerId === me?.id &&
        userId !== me?.id && {
          id: 'kick',
          icon: 'leave-call',
          label: t('group.remove'),
          danger: true,
          // The menu does not take the row away itself; that follows from the conversation's
          // recipients. A failure is reported in a toast with an id per person, so failures for
          // two people are kept apart.
          onSelect: () =>
            void removeGroupRecipient(id, userId).catch((error) =>
              toast({ id: `kick-${userId}`, tone: 'error', title: errorText(error) }),
            ),
        },
    ])
  }
}
