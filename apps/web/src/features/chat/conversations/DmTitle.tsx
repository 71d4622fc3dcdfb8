/*
 * Draws the title in a conversation's top bar: a group gets its icon and plain text, a person an
 * avatar and a name that opens the profile popover. The text is handed in by the caller for both
 * kinds.
 */
import type { DmChannel, User } from '@kelva/contract/records'
import { Avatar } from '@kelva/ui'
import { canShow } from '../../../core/frame/shellModules'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { usePerson } from '../../../core/people/usePerson'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { GroupDmIcon } from '../../../shell/parts/GroupDmIcon'

/**
 * Shared by the group icon and the avatar, so the bar looks alike for both.
 */
const SIZE = 26

interface DmTitleProps {
  conversation: DmChannel
  title: string
}

/**
 * A DM without a recipient leaves the span empty.
 */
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

/**
 * A component of its own because usePerson is a hook and needs a user, which a group title does
 * not have.
 */
function PersonTitle({ user, title }: { user: User; title: string }) {
  const { t } = useI18nNamespace('social')
  const person = usePerson(user)
  // The avatar is decorative since the name stands right beside it. Pressing the name toggles the
  // popover, anchored to the button itself. Where no label is set, the button is announced by its
  // visible text.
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
