/*
 * Draws search hits that are places to go to: people, communities and channels. The three lists
 * share one row, a full-width button with a picture, a title and details at its end, and each
 * works out the path that it passes to onOpen. People are the exception in timing, since without a
 * profile page a conversation has to be opened on the server first.
 */
import type { User } from '@kelva/contract/records'
import { Avatar, Badge, CommunityIcon, Icon, useToast } from '@kelva/ui'
import type { ReactNode } from 'react'
import { channelIcon } from '../../../core/communities/channelIcons'
import { threadPath } from '../../../core/communities/threadPath'
import { openDm, useSocialErrorText } from '../../../core/people/conversations'
import { isThread } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { hasPage } from '../../../core/routes/pages'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { ChannelHit, CommunityHit, PersonHit } from './searchHits'

interface PlaceResultsProps<Hit> {
  hits: readonly Hit[]
  onOpen: (path: string) => void
}

interface ResultRowProps {
  lead: ReactNode
  title: string
  /**
   * Details after the title, such as a badge or a member count.
   */
  children?: ReactNode
  onClick: () => void
}

const ResultRow = ({ lead, title, children, onClick }: ResultRowProps) => (
  <li>
    <button type="button" className="search-hit search-hit--place" onClick={onClick}>
      {lead}
      <b className="qv-truncate">{title}</b>
      {children}
    </button>
  </li>
)

export function PeopleResults({ hits, onOpen }: PlaceResultsProps<PersonHit>) {
  const { t } = useI18nNamespace('search')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  /** Opens the conversation while the application has no profiles. */
  function openPerson({ id, username }: User) {
    // Asks whether any page answers to a path of this shape; the 0 is no real user. The username
    // is encoded because it becomes part of the path.
    if (hasPage('/u/0')) return onOpen(`/u/${encodeURIComponent(username)}`)
    // The path needs the conversation's id, so onOpen waits for the answer. On failure it is not
    // called, and a toast tells why.
    openDm(id).then(
      (conversation) => onOpen(`/messages/${conversation.id}`),
      (error) => toast({ id: 'open-conversation', tone: 'error', title: errorText(error) }),
    )
  }
  return (
    <ul className="search-places">
      {hits.map(({ user, friend, mutualCommunityIds }) => (
        <ResultRow
          key={user.id}
          lead={<Avatar person={toBasicPersonView(user)} size={32} decorative />}
          title={user.displayName}
          onClick={() => openPerson(user)}
        >
          <span className="qv-t-sm qv-c-3 qv-truncate">@{user.username}</span>
          {friend && <Badge tone="outline">{t('people.friend')}</Badge>}
          {mutualCommunityIds.length > 0 && (
            <span className="search-place-end">{t('people.mutual', { count: mutualCommunityIds.length })}</span>
          )}
        </ResultRow>
      ))}
    </ul>
  )
}

export function CommunityResults({ hits, onOpen }: PlaceResultsProps<CommunityHit>) {
  const { t } = useI18nNamespace('search')
  return (
    <ul className="search-places">
      {hits.map(({ id, name, iconUrl, iconArt, memberCount }) => (
        <ResultRow
          key={id}
          lead={<CommunityIcon community={{ id, name, icon: { src: iconUrl, art: iconArt } }} size={32} radius={10} />}
          title={name}
          onClick={() => onOpen(`/c/${id}`)}
        >
          <span className="search-place-end">{t('communities.members', { count: memberCount })}</span>
        </ResultRow>
      ))}
    </ul>
  )
}

export function ChannelResults({ hits, onOpen }: PlaceResultsProps<ChannelHit>) {
  // Hits do not carry the name of a thread's parent, so it is looked up among the channels of the
  // live store.
  const channels = useGatewayStore((state) => state.channels)
  return (
    <ul className="search-places">
      {hits.map((channel) => {
        const { id, type, name, communityId, communityName } = channel
        // Null for everything but threads, and from here on the sign that tells the two apart.
        const parentId = isThread(channel) ? channel.parentId : null
        // May be missing from the store. The title is then the thread's name alone instead of
        // "#genel › plan", while icon and path still treat it as a thread, because they depend on
        // the id.
        const parent = parentId && channels[parentId]
        return (
          <ResultRow
            key={id}
            lead={<Icon name={parentId ? 'thread' : channelIcon(type)} size={20} />}
            title={parent ? `#${parent.name} › ${name}` : name}
            onClick={() => onOpen(parentId ? threadPath(communityId, parentId, id) : `/c/${communityId}/${id}`)}
          >
            <span className="search-place-end">{communityName}</span>
          </ResultRow>
        )
      })}
    </ul>
  )
}
