/*
 * Draws one open DM or group chat by gathering what differs between the two kinds and handing it
 * to ChatView. The component reads names, presence and relationship from the realtime store,
 * reduces them to a lock, and lets that lock decide about calls, shared viewing and the composer.
 * A group has no single other person, so the values about one stay undefined for it. A
 * conversation that opens in the refused state is fetched once more, and the answer goes back
 * through the store.
 */
import type { DmChannel, Snowflake, UserPresence } from '@kelva/contract/records'
import { useBreakpoint, useUiText } from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import { type ReactElement, useEffect } from 'react'
import { CinemaHeaderButton, CinemaStrip } from '../../../core/frame/shellModules'
import { dmDisplayName, freshUser } from '../../../core/people/conversations'
import { useFriendActions } from '../../../core/people/useFriendActions'
import { useGatewayStore } from '../../../core/realtime/store'
import { ContentSkeleton } from '../../../core/routes/placeholders'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DmCallButtons, DmCallPanel } from '../../voice'
import { ChatView } from '../lazyViews'
import { useMessageStore } from '../messages/messageStore'
import { fetchPlace } from './api'
import { ConversationActions, MobileConversationActions } from './ConversationActions'
import { conversationLock, selectRefused } from './conversationLock'
import { DmProfileAside } from './DmProfileAside'
import { DmTitle } from './DmTitle'
import { DmWelcome } from './DmWelcome'
import { GroupDmAside } from './GroupDmAside'
import { useConversationAside } from './panelPrefs'

interface DmConversationProps {
  conversation: DmChannel
  /** A message to show. */
  jumpTo?: Snowflake
}

/** A conversation outside communities: the chat with a header, a beginning and a panel of its own. */
export function DmConversation({ conversation, jumpTo }: DmConversationProps) {
  const { id, type, recipients } = conversation
  const isGroup = type === 'GROUP_DM'
  const { t } = useI18nNamespace('social')
  const uiText = useUiText()
  const isMobile = useBreakpoint() === 'mobile'
  const title = useGatewayStore((state) => dmDisplayName(conversation, state.users, t('dm.unnamed')))
  // Both the presence and the relationship below hang on this person. For a group, or a DM without
  // recipients, it is undefined, and so are they.
  const other = useGatewayStore((state) => {
    const first = isGroup ? undefined : recipients[0]
    return first && freshUser(state.users, first)
  })
  const presence = useGatewayStore((state) => (other ? state.presences[other.id] : undefined))
  const relationship = useGatewayStore((state) => (other ? state.relationships[other.id] : undefined))
  const refused = useMessageStore((state) => selectRefused(state, id))
  const lock = conversationLock({ conversation, other, relationship, refused })
  const friendship = useFriendActions(other)
  const aside = useConversationAside(isGroup)
  // Called on every render because a hook may not be conditional; the flag decides inside whether
  // anything is asked.
  useFreshRefusal(conversation, lock === 'refused')

  // The recipients leave out the user, hence the one added: a group with 4 recipients is shown as
  // 5 members.
  const description = isGroup ? t('dm.memberCount', { count: recipients.length + 1 }) : presenceLine(uiText, presence)
  // A DM without a recipient has no panel, even while the aside is set to open.
  const panel = isGroup ? (
    <GroupDmAside conversation={conversation} title={title} />
  ) : (
    other && <DmProfileAside userId={other.id} channelId={id} />
  )
  // A block set by the user closes calls and shared viewing even when the lock is null.
  const isClosed = lock !== null || relationship?.type === 'BLOCKED'
  // ChatView supplies the pins element and places the result in its top bar; the other buttons
  // come from here.
  const actions = (pins: ReactElement) => {
    const Actions = isMobile ? MobileConversationActions : ConversationActions
    return (
      <>
        <DmCallButtons channelId={id} disabled={isClosed} />
        <CinemaHeaderButton
          target={{ channelId: id, channelType: type, place: title, recipients }}
          canOpen={!isClosed && conversation.arena !== 'TEAM'}
        />
        <Actions conversation={conversation} pins={pins} friendship={friendship} aside={aside} />
      </>
    )
  }
  // The composer shows the lock's text, except when the user has blocked the person and the lock
  // is something other than 'deactivated'. So 'refused' with a BLOCKED relationship gives null
  // here, while 'deactivated' with the same relationship still gives its text.
  return (
    <ChatView
      channel={{ id, type, name: title, topic: '', rateLimitPerUser: 0 }}
      recipients={recipients}
      jumpTo={jumpTo}
      topbar={{
        title: <DmTitle conversation={conversation} title={title} />,
        description,
        className: 'dm-topbar',
        actions,
      }}
      banner={
        <>
          <DmCallPanel channelId={id} />
          <div className="dm-strip">
            <CinemaStrip channelId={id} />
          </div>
        </>
      }
      welcome={<DmWelcome conversation={conversation} title={title} />}
      aside={aside.open ? panel : undefined}
      asideLabel={isGroup ? t('group.panel') : t('dm.profilePanel', { name: title })}
      onAsideClose={() => aside.setOpen(false)}
      composerLock={lock && (lock === 'deactivated' || relationship?.type !== 'BLOCKED') ? t(`dm.${lock}`) : null}
      composerPlaceholder={t(isGroup ? 'dm.placeholderGroup' : 'dm.placeholder', { name: title })}
      placeholder={<ContentSkeleton />}
    />
  )
}

/** The other person's activity or custom status. */
function presenceLine(uiText: ReturnType<typeof useUiText>, presence: UserPresence | undefined): string | undefined {
  // Someone offline gets no line at all, even if the record still carries activities or a custom
  // status.
  if (!presence || presence.status === 'offline') return undefined
  // A custom entry is passed over here because its words are taken from customStatus below. A real
  // activity wins over the custom status.
  const activity = presence.activities.find(({ type }) => type !== 'custom')
  if (activity) return activityText(uiText, activity)
  const { emoji, text } = presence.customStatus ?? {}
  // Either part may be missing: an emoji alone is shown without a stray space, and with neither
  // the empty result becomes undefined, so there is no description.
  return [emoji, text].filter(Boolean).join(' ') || undefined
}

/** The other person may have changed their mind since the record came. */
function useFreshRefusal({ id }: DmChannel, isRefused: boolean) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once when the conversation opens
  useEffect(() => {
    // The id is the sole dependency, so a refusal that arises while the conversation is already
    // open does not start a request.
    if (!isRefused) return
    const leaving = new AbortController()
    fetchPlace(id, leaving.signal).then(
      (place) => {
        // The answer may already be on its way when the user leaves, so the signal is checked
        // again before the store is touched.
        if (place.type === 'DM' && !leaving.signal.aborted) useGatewayStore.getState().apply('CHANNEL_UPDATE', place)
      },
      // It stays locked, as it was.
      () => {},
    )
    // Runs when another id takes over or the component goes away, and ends the pending request.
    return () => leaving.abort()
  }, [id])
}
