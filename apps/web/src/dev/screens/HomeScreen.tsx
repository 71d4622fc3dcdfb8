/*
 * Shows the viewer's personal start page: greeting, friends, conversations, active friends and
 * events in the main panel, with a feed and recent communities in an aside. Most cards are filled
 * by spreading sample objects into them, so the shape of those objects has to match the card's
 * props. The day words and the counts in the text are fixed and are not worked out from the lists
 * beside them.
 */
import {
  ActiveNowCard,
  Button,
  CommunityCard,
  ConversationCard,
  EventCard,
  type EventCardProps,
  FeedRow,
  IconButton,
} from '@kelva/ui'
import { art } from '../sample/art'
import { sampleCommunity, withNews } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { DEVELOPER_TALK, FILM_NIGHT } from '../sample/events'
import { SAMPLE_FEED } from '../sample/feed'
import { ACTIVE_FRIENDS, CHANNEL_CONVERSATION, DIRECT_CONVERSATION, GROUP_CONVERSATION } from '../sample/home'
import { TALK_LINES } from '../sample/messages'
import { people, SAMPLE_ME, samplePerson } from '../sample/people'
import { screenDate } from '../sample/times'
import { ScreenFrame, ScreenRail } from './ScreenFrame'
import { ScreenFriends } from './ScreenFriends'
import { ScreenColumns, ScreenPanel, ScreenSection } from './ScreenPanel'
import { ScreenPersonalSidebar } from './ScreenPersonalSidebar'
import './home.css'

/**
 * `map` also passes the index and the whole array to `sampleCommunity`. Should that function ever
 * gain an optional second parameter, it would receive 0, 1, 2 and so on from this call. The
 * communities pass through `withNews` when they are drawn.
 */
const RECENT = ['pixel-world', 'game-lab', 'kelva-creators', 'gece-ekibi'].map(sampleCommunity)

/**
 * Keys after a spread win, so `when` here replaces one that a shared event may carry. The third
 * event is written out in full: `screenDate(20, 0, 27)` is 27 April 2026 at 20:00, a Monday, which
 * agrees with its `when` text; change the two together. `interestedCount` stands apart from the
 * people listed, 35 against five names. Titles serve as React keys, so they must differ.
 */
const EVENTS: EventCardProps[] = [
  { ...FILM_NIGHT, when: 'Bugün 21:00', going: true },
  {
    ...DEVELOPER_TALK,
    when: 'Pazar 19:30',
    interested: [people.suvo, people.ferin, people.ruvi, people.yelo],
    interestedCount: 28,
  },
  {
    title: 'Bahar Turnuvası — Grup Aşaması',
    start: screenDate(20, 0, 27),
    when: 'Pazartesi 20:00',
    where: 'Pixel World · Oyun Odası',
    cover: art('arena'),
    type: 'voice',
    interested: [people.obel, people.tiko, people.pirel, people.tarev, SAMPLE_ME],
    interestedCount: 35,
  },
]

/** The personal home page. */
export function HomeScreen() {
  // In the feed `id` is taken out of each entry and used twice, as the React key and to look up
  // the person, so one person can have one row. The active friends are keyed by person as well.
  // `onToggleInterest` comes after the event's spread, so it replaces a handler that the event
  // might bring.
  return (
    <ScreenFrame>
      <ScreenRail home="home" />
      <ScreenPersonalSidebar />
      <ScreenPanel aria-label="Ana Sayfa">
        <div className="screen-home">
          <div className="screen-row">
            <div className="screen-fill">
              <h1 className="qv-t-display">Günaydın, {SAMPLE_ME.name}.</h1>
              <p>
                Topluluklarında neler olduğunu gör. <span className="qv-c-3">3 yeni bahsedilme, 2 etkinlik bugün.</span>
              </p>
            </div>
            <Button variant="secondary" icon="emoji">
              Durum ayarla
            </Button>
          </div>
          <ScreenFriends />
          <ScreenSection title="Sohbete devam et" more="Gelen kutusu">
            <Conversations />
          </ScreenSection>
          <ScreenSection title="Şu an aktif" sub="7 arkadaşın çevrimiçi">
            <ScreenColumns count={3}>
              {ACTIVE_FRIENDS.map((friend) => (
                <ActiveNowCard key={friend.person.id} {...friend} />
              ))}
            </ScreenColumns>
          </ScreenSection>
          <ScreenSection title="Yaklaşan etkinlikler" more="Tümü">
            <ScreenColumns count={3}>
              {EVENTS.map((event) => (
                <EventCard key={event.title} {...event} onToggleInterest={doNothing} />
              ))}
            </ScreenColumns>
          </ScreenSection>
        </div>
      </ScreenPanel>
      <aside className="qv-panel qv-aside screen-home-aside" aria-label="Etkinlik">
        <div className="screen-row">
          <h2 className="qv-t-h3 screen-fill">Arkadaş etkinliği</h2>
          <IconButton icon="more" size="sm" label="Seçenekler" />
        </div>
        {SAMPLE_FEED.map(({ id, ...entry }) => (
          <FeedRow key={id} person={samplePerson(id)} {...entry} />
        ))}
        <h2 className="qv-t-h3">Son topluluklar</h2>
        {RECENT.map((community) => (
          <CommunityCard key={community.id} compact {...withNews(community)} />
        ))}
      </aside>
    </ScreenFrame>
  )
}

/**
 * Four cards in two columns make two rows. The second card is composed here because its text is
 * markup that joins two people's names with a line from the sample talk, so renaming either person
 * or editing that line also changes this card.
 */
const Conversations = () => (
  <ScreenColumns count={2}>
    <ConversationCard {...DIRECT_CONVERSATION} />
    <ConversationCard
      community={sampleCommunity('pixel-world')}
      channel="genel-sohbet"
      text={
        <>
          <b>{people.ferin.name}:</b> @{SAMPLE_ME.name} {TALK_LINES.ferin}
        </>
      }
      time="21:24"
      unread={1}
    />
    <ConversationCard {...GROUP_CONVERSATION} />
    <ConversationCard {...CHANNEL_CONVERSATION} />
  </ScreenColumns>
)
