/*
 * Draws the grid of what friends are doing now, with live events among them. Each item of the home
 * data becomes an event card or a friend card, and its kind decides the words, the picture and the
 * button. The button leads into a voice room where there is one, and otherwise to the event's page
 * or a conversation. The section reads the time once and hands it to the friend cards, so that
 * their ages are counted from the same moment.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { HomeActiveItem, HomeData } from '@kelva/contract/home'
import type { ScheduledEvent } from '@kelva/contract/records'
import { joinFacts } from '@kelva/shared/writingDirection'
import { ActiveNowCard, type ActiveNowCardProps, Button, eventCoverImage, useUiText } from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import type { PersonView } from '@kelva/ui/views'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { eventPath, eventPlace } from '../../core/events/eventLook'
import { useOpenConversation } from '../../core/people/useOpenConversation'
import { useGatewayStore } from '../../core/realtime/store'
import { toBasicPersonView } from '../../core/realtime/views'
import { hasPage } from '../../core/routes/pages'
import { formatShortAgo, useNow } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { useJoinRoom } from '../../core/voice/useJoinRoom'
import { recordRow } from '../../shell/parts/recordRow'
import { activeNowStyle } from './activeNow'
import { HomeSection } from './HomeSection'
import { useHomePerson } from './useHomePerson'

const SHOWN = 3
/**
 * The opened list has a limit as well. With five items the grid starts with three, the button
 * counts two more, and a click shows all five.
 */
const SHOWN_EXPANDED = 6
/**
 * Limits the other people named on one card, not the cards themselves.
 */
const SHOWN_PEOPLE = 3

/** Friends whom the user can join, watch or write to right now. */
export function HomeActiveFriends({ data: { active, friendsOnlineCount } }: { data: HomeData }) {
  const { t } = useTranslation('home')
  const [isExpanded, setIsExpanded] = useState(false)
  const now = useNow(MINUTE_MS)
  return (
    <HomeSection
      title={t('active.title')}
      sub={t('active.online', { count: friendsOnlineCount })}
      action={
        active.length > SHOWN && (
          <Button
            variant="ghost"
            size="sm"
            iconRight={isExpanded ? 'chevron-up' : 'chevron-down'}
            aria-expanded={isExpanded}
            onClick={() => setIsExpanded(!isExpanded)}
          >
            {isExpanded ? t('active.less') : t('active.more', { count: active.length - SHOWN })}
          </Button>
        )
      }
    >
      <div className="home-grid">
        {active
          .slice(0, isExpanded ? SHOWN_EXPANDED : SHOWN)
          .map((item, index) =>
            item.kind === 'event' && item.event ? (
              <LiveEvent key={item.event.id} event={item.event} />
            ) : (
              <ActiveFriend key={`${item.kind} ${item.user?.id ?? index}`} item={item} now={now} />
            ),
          )}
      </div>
    </HomeSection>
  )
}

const LiveEvent = recordRow(function LiveEvent({ event }: { event: ScheduledEvent }) {
  const { t } = useTranslation('home')
  const navigate = useNavigate()
  const join = useJoinRoom()
  // Called even when the event has no creator, because hooks must run on every render; the result
  // is then left unused below.
  const creator = useHomePerson(event.creator)
  const { community, communityId, channelId } = event
  // An event without a creator is hosted by its community, dressed as a person: the community's
  // name and icon, with the event's id.
  const host: PersonView = event.creator
    ? creator
    : { id: event.id, name: community.name, avatar: { src: community.iconUrl, art: community.iconArt } }
  const page = eventPath(event)
  const open = hasPage(page) ? () => navigate(page) : undefined
  // The button prefers the event's channel and falls back to its page. When there is neither,
  // `enter` is undefined and the card gets an empty button text.
  const enter = channelId ? () => join(communityId, channelId) : open
  return (
    <ActiveNowCard
      kind="event"
      person={host}
      title={event.name}
      where={eventPlace(event)}
      others={event.interestedSample.slice(0, SHOWN_PEOPLE).map((user) => toBasicPersonView(user))}
      cover={eventCoverImage(event)}
      cta={enter ? t('active.join') : ''}
      onAction={enter}
      onOpen={open}
    />
  )
})

const ActiveFriend = recordRow(function ActiveFriend({ item, now }: { item: HomeActiveItem; now: number }) {
  const { t } = useTranslation('home')
  const navigate = useNavigate()
  const join = useJoinRoom()
  const openConversation = useOpenConversation()
  const { user, presence, voice } = item
  const person = useHomePerson(user, presence)
  // `wanted` is only what suits the activity. Whether it can be done depends on the room, which is
  // settled next.
  const { kind, call: wanted, art, icon } = activeNowStyle(item)
  // Without a room to enter, the button offers to write a message.
  const room = wanted !== 'message' ? voice : null
  // Without a room the call is always `message`. An item that wants `watch` but has no `voice`
  // therefore opens a conversation instead of joining.
  const call = room ? wanted : 'message'
  // The inner `voice` is the store's table, by channel id and then user id, and hides the item's
  // own `voice`. If the user is already in that room, a `join` button reads `goToRoom`; its action
  // stays the same.
  const isThere = useGatewayStore(({ voice, me }) => Boolean(room && me && voice[room.channel.id]?.[me.id]))
  const act = () => {
    // The friend's id goes along only for `watch`, to say whose stream is meant. With neither room
    // nor user nothing happens, and the button text is empty too.
    if (room) join(room.community.id, room.channel.id, call === 'watch' ? user?.id : undefined)
    else if (user) void openConversation(user.id)
  }
  return (
    <ActiveNowCard
      kind={kind}
      icon={icon}
      person={person}
      {...useActivityWords(item, now)}
      others={voice?.participants
        .filter(({ id }) => id !== user?.id)
        .slice(0, SHOWN_PEOPLE)
        .map((other) => toBasicPersonView(other))}
      cover={{ src: null, art }}
      cta={room || user ? t(`active.${call === 'join' && isThere ? 'goToRoom' : call}`) : ''}
      onAction={act}
      onOpen={user ? () => navigate(`/u/${user.username}`) : undefined}
    />
  )
})

/**
 * Title and second line of a friend's card. The cases are tried in order, and an item of kind
 * `voice` without voice data falls through to the general words at the end.
 */
function useActivityWords(item: HomeActiveItem, now: number): Pick<ActiveNowCardProps, 'title' | 'where'> {
  const { t } = useTranslation('home')
  const uiText = useUiText()
  const language = useLanguage()
  const { kind, voice, activity } = item
  const community = voice?.community.name
  if (kind === 'voice' && voice) {
    return {
      title: t('active.inVoice', { channel: voice.channel.name }),
      where: t('active.voiceWhere', { community, count: voice.participantCount }),
    }
  }
  if (kind === 'streaming') {
    // The streamer is not counted as a watcher: four participants give three watchers. The lower
    // limit of 0 keeps a count of 0 from becoming -1. Without a room, the activity's detail takes
    // this place.
    return {
      title: activity?.name ? t('active.streaming', { name: activity.name }) : t('active.streamingNoName'),
      where: voice
        ? t('active.watchers', { community, count: Math.max(0, voice.participantCount - 1) })
        : activity?.detail,
    }
  }
  // The item's own start comes first, then that of its activity. If both are missing, no age is
  // formatted and the line is left with the detail alone.
  const since = item.since ?? activity?.startedAt
  const age = since && formatShortAgo(since, now, language)
  return {
    title: activity ? activityText(uiText, activity) : '',
    where: joinFacts(activity?.detail, age),
  }
}
