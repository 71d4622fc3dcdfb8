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
import { TALK_LINES } from '../chat/SampleTalk'
import { sampleCommunity } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { EVENT_GOERS, people, SAMPLE_ME, samplePerson } from '../sample/people'
import { screenDate } from '../sample/times'
import { SAMPLE_FEED } from './fixtures'
import { ScreenFrame, ScreenRail } from './ScreenFrame'
import { ScreenFriends } from './ScreenFriends'
import { ScreenColumns, ScreenPanel, ScreenSection } from './ScreenPanel'
import { ScreenPersonalSidebar } from './ScreenPersonalSidebar'
import './home.css'

const RECENT = ['pixel-world', 'game-lab', 'kelva-creators', 'gece-ekibi'].map(sampleCommunity)

const art = (kind: string) => ({ src: null, art: kind })

const EVENTS: EventCardProps[] = [
  {
    title: 'Cuma Film Gecesi',
    start: screenDate(21, 0),
    when: 'Bugün 21:00',
    where: 'Film Kulübü · Film Gecesi',
    cover: art('dunes'),
    interested: EVENT_GOERS,
    interestedCount: 42,
    going: true,
  },
  {
    title: 'KELVA Developer Talk',
    start: screenDate(19, 30, 26),
    when: 'Pazar 19:30',
    where: 'KELVA Creators · Sahne',
    cover: art('nebula'),
    type: 'video',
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
            <ActiveFriends />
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
          <CommunityCard
            key={community.id}
            compact
            community={community}
            lastActivity={community.last}
            unread={community.unread}
            mentions={community.mentions}
          />
        ))}
      </aside>
    </ScreenFrame>
  )
}

const Conversations = () => (
  <ScreenColumns count={2}>
    <ConversationCard person={people.nuve} text={TALK_LINES.nuve} time="21:22" unread={2} />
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
    <ConversationCard
      group={[people.tiko, people.ferin]}
      name="Haftasonu Ekibi"
      text={`${people.tiko.name}: Cumartesi 20:00 herkese uyar mı?`}
      time="20:41"
    />
    <ConversationCard
      community={sampleCommunity('yazilim-kulubu')}
      channel="typescript"
      text={`${people.suvo.name}: Server components ile ilgili yazıyı okudunuz mu?`}
      time="Dün"
    />
  </ScreenColumns>
)

const ActiveFriends = () => (
  <ScreenColumns count={3}>
    <ActiveNowCard
      person={people.pirel}
      kind="voice"
      title="Oyun Odası’nda"
      where="Pixel World · 3 kişi"
      others={[people.nuve, people.tiko]}
      cover={art('dusk')}
    />
    <ActiveNowCard
      person={people.dagen}
      kind="stream"
      title="Minecraft yayınında"
      where="Gece Ekibi · 14 izleyici"
      cover={art('forest')}
      cta="İzle"
    />
    <ActiveNowCard
      person={people.obel}
      kind="playing"
      title="Counter-Strike 2 oynuyor"
      where="Rekabetçi · 38 dk"
      cover={art('city')}
      cta="Mesaj"
    />
  </ScreenColumns>
)
