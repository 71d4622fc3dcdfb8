/*
 * Fills the top of a thread's conversation. A thread with a parent message hands over to
 * ThreadStarter; otherwise its name, its owner and, for a forum post, its tags are shown.
 */
import { Chip, Icon } from '@kelva/ui/index'
import { useTranslation } from 'react-i18next'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectDisplayName } from '../../../core/realtime/views'
import type { ThreadPartProps } from './ThreadHeader'
import { ThreadStarter } from './ThreadStarter'

/** The beginning of a thread: the message that it was started from, or its name and its author. */
export function ThreadWelcome({ communityId, parent, thread, mode }: ThreadPartProps) {
  const { t } = useTranslation('threads')
  const { parentMessageId, ownerId, name, appliedTags } = thread
  // Yields a name only if the owner is known as a user or as a member here. With null, the line
  // below says that the thread was started, without saying by whom.
  const owner = useGatewayStore((state) =>
    state.users[ownerId] || state.members[communityId]?.[ownerId]
      ? selectDisplayName(state, communityId, ownerId)
      : null,
  )
  if (parentMessageId) {
    return <ThreadStarter communityId={communityId} parentId={parent.id} messageId={parentMessageId} />
  }
  const isPost = mode === 'post'
  // Goes through the forum's tags, not the thread's, so the forum sets their order, and an applied
  // tag that the forum does not list is dropped.
  const tags = isPost ? (parent.availableTags ?? []).filter((tag) => appliedTags.includes(tag.id)) : []
  const startedBy = isPost ? 'welcome.postBy' : 'welcome.startedBy'
  return (
    <div className="thread-welcome">
      <span className="thread-welcome-icon">
        <Icon name={isPost ? 'forum' : 'thread'} size={28} />
      </span>
      <h2 className="qv-t-h2">{name}</h2>
      {tags.length > 0 && (
        <div className="thread-tags">
          {tags.map((tag) => (
            <Chip key={tag.id} tag>
              {tag.emoji && `${tag.emoji} `}
              {tag.name}
            </Chip>
          ))}
        </div>
      )}
      <p className="qv-t-sm qv-c-3">{owner ? t(startedBy, { name: owner }) : t('welcome.started')}</p>
    </div>
  )
}
