import { Avatar } from '@kelva/ui'
import { useMemo } from 'react'
import { freshUser } from '../../../core/conversations'
import { useI18nNamespace } from '../../../core/i18n'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectPersonView } from '../../../core/realtime/views'
import type { DmChannel, User } from '../../../core/records'
import { canShow } from '../../../core/shellModules'
import { toggleProfilePopover } from '../../../core/shellStores'
import { GroupDmIcon } from '../../../shell/GroupDmIcon'

const SIZE = 26

interface DmTitleProps {
  conversation: DmChannel
  title: string
}

export function DmTitle({ conversation, title }: DmTitleProps) {
  const [other] = conversation.recipients
  return (
    <span className="dm-title">
      {conversation.type === 'GROUP_DM' ? (
        <>
          <GroupDmIcon dm={conversation} size={SIZE} />
          <span className="qv-truncate">{title}</span>
        </>
      ) : (
        other && <PersonTitle user={other} title={title} />
      )}
    </span>
  )
}

function PersonTitle({ user, title }: { user: User; title: string }) {
  const { t } = useI18nNamespace('social')
  const person = usePerson(user)
  return (
    <>
      <Avatar person={person} size={SIZE} status={person.status} decorative />
      <button
        type="button"
        className="dm-title-name qv-truncate"
        // Without a profile to show, the press opens the person's menu.
        aria-label={canShow('profile') ? t('dm.openProfile', { name: title }) : undefined}
        aria-haspopup="dialog"
        onClick={(event) => toggleProfilePopover(user.id, event.currentTarget, null, 'bottom')}
      >
        {title}
      </button>
    </>
  )
}

/** Somebody as lists and headers draw them, kept in step with the realtime state. */
export function usePerson(user: User) {
  const fresh = useGatewayStore((state) => freshUser(state.users, user))
  const presence = useGatewayStore((state) => state.presences[user.id])
  return useMemo(
    () => selectPersonView({ presences: presence ? { [presence.userId]: presence } : {} }, fresh),
    [fresh, presence],
  )
}
