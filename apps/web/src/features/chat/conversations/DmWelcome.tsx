/*
 * Draws what stands at the very beginning of a conversation: picture, name, a sentence and a few
 * actions. A group offers to add people. For a person, the actions follow from the relationship,
 * and the communities shared with them are shown as well. The relationship and the profile are
 * read by separate components, so a change to one need not redraw the whole welcome.
 */
import type { DmChannel, User } from '@kelva/contract/records'
import { Avatar, Button, CommunityIcon } from '@kelva/ui'
import { openAddToGroupDm, openUserDialog } from '../../../core/frame/shellStores'
import { freshUser } from '../../../core/people/conversations'
import { useFriendActions } from '../../../core/people/useFriendActions'
import { usePerson } from '../../../core/people/usePerson'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { GroupDmIcon } from '../../../shell/parts/GroupDmIcon'
import { useProfile } from '../../profiles'

const PICTURE_SIZE = 80
/**
 * Limits the icons, not the number given in the text.
 */
const SHOWN_COMMUNITIES = 3

interface DmWelcomeProps {
  conversation: DmChannel
  title: string
}

/** The beginning of a conversation. */
export function DmWelcome({ conversation, title }: DmWelcomeProps) {
  const { t } = useI18nNamespace('social')
  const [other] = conversation.recipients
  // Without a recipient a DM has no welcome. Everything after this line is about groups.
  if (conversation.type === 'DM') return other && <PersonWelcome user={other} />
  return (
    <div className="chat-welcome">
      <GroupDmIcon dm={conversation} size={PICTURE_SIZE} />
      <h2>{title}</h2>
      <p>{t('dm.groupStart', { name: title })}</p>
      <div className="dm-welcome-actions">
        <Button variant="secondary" size="sm" icon="invite" onClick={() => openAddToGroupDm(conversation.id)}>
          {t('group.addPeople')}
        </Button>
      </div>
    </div>
  )
}

function PersonWelcome({ user }: { user: User }) {
  const { t } = useI18nNamespace('social')
  // Name, handle and picture come from this view of the person, not from the title that was passed
  // to DmWelcome.
  const person = usePerson(user)
  return (
    <div className="chat-welcome">
      <Avatar person={person} size={PICTURE_SIZE} decorative />
      <h2>{person.name}</h2>
      <p className="dm-welcome-handle">@{person.handle}</p>
      <p>{t('dm.start', { name: person.name })}</p>
      <div className="dm-welcome-actions">
        <MutualCommunities userId={user.id} />
        <PersonActions user={user} />
      </div>
    </div>
  )
}

function MutualCommunities({ userId }: { userId: string }) {
  const { t } = useI18nNamespace('social')
  // While the profile is loading or could not be had, the list is empty and the component draws
  // nothing.
  const communities = useProfile(userId).data?.mutualCommunities ?? []
  if (communities.length === 0) return null
  // With five shared communities, three icons appear and the text counts all five.
  return (
    <span className="dm-welcome-mutual">
      {communities.slice(0, SHOWN_COMMUNITIES).map(({ id, name, iconUrl, iconArt }) => (
        <CommunityIcon key={id} community={{ id, name, icon: { src: iconUrl, art: iconArt } }} size={22} radius={7} />
      ))}
      {t('dm.mutualCommunities', { count: communities.length })}
    </span>
  )
}

function PersonActions({ user }: { user: User }) {
  const { t } = useI18nNamespace('social')
  // Selected from the store so that a change to the person there reaches the friend actions.
  const person = useGatewayStore((state) => freshUser(state.users, user))
  // The relationship is a plain word here, unlike the store's record, where it sits in the type
  // field.
  const { relationship, canBefriend, befriendLabel, befriend, unblock } = useFriendActions(person)
  // A blocked person can just be unblocked; the early return keeps the friend and block buttons
  // away.
  if (relationship === 'BLOCKED') {
    return (
      <Button variant="secondary" size="sm" onClick={unblock}>
        {t('friends.unblock')}
      </Button>
    )
  }
  // Each button has its own condition, and blocking is offered in all remaining cases. Removing a
  // friend and blocking go through a dialog, while befriending runs straight from the press.
  return (
    <>
      {relationship === 'FRIEND' && (
        <Button variant="ghost" size="sm" onClick={() => openUserDialog({ kind: 'remove-friend', userId: user.id })}>
          {t('menu.removeFriend')}
        </Button>
      )}
      {relationship === 'PENDING_OUT' && (
        <Button variant="secondary" size="sm" icon="clock" disabled>
          {t('card.requestSent')}
        </Button>
      )}
      {canBefriend && (
        <Button size="sm" icon="friends" onClick={befriend}>
          {befriendLabel}
        </Button>
      )}
      <Button variant="ghost" size="sm" onClick={() => openUserDialog({ kind: 'block', userId: user.id })}>
        {t('menu.block')}
      </Button>
    </>
  )
}
