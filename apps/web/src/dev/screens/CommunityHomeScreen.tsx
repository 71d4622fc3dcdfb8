/*
 * Lays out a community's landing page as a hero above two columns, all from sample data. The left
 * column takes channel picks, an announcement and forum threads from the small components at the
 * end of the file, and the right one holds voice rooms, an event, media and new members. Fixture
 * rows name people by identifier, and these are turned into person objects just before they are
 * drawn. Nothing here keeps state, and the join buttons get a handler that does nothing, so the
 * page looks the same after a press.
 */
import {
  Avatar,
  AvatarStack,
  Badge,
  Button,
  EventCard,
  Icon,
  type IconName,
  Reaction,
  Scene,
  type SceneKind,
  VoiceRoomCard,
} from '@kelva/ui'
import '@kelva/ui/components/Card/Card.css'
import { SAMPLE_COMMUNITIES } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { TOURNAMENT_OPENING } from '../sample/events'
import { people, SAMPLE_ME, samplePeople, samplePerson } from '../sample/people'
import { SAMPLE_CHANNEL_PICKS, SAMPLE_FORUM_PICKS } from './fixtures'
import { ScreenChannelSidebar } from './ScreenChannelSidebar'
import { ScreenFrame, ScreenRail } from './ScreenFrame'
import { ScreenHero } from './ScreenHero'
import { ScreenColumns, ScreenPanel, ScreenSection } from './ScreenPanel'
import './communityHome.css'

const { lirya, suvo, ilvo, yelo, umlo, zefa, tarev, oneli, ruvi, kefo, noya, dagen } = people
/**
 * Twelve people for the `Sohbet` room, a longer list than the three in `Oyun Odası`, so the two
 * cards show a crowded and a small room. The order here is the order in which the card receives
 * them.
 */
const TALKERS = [suvo, lirya, ilvo, yelo, umlo, zefa, tarev, oneli, ruvi, kefo, noya, dagen]
/**
 * Five names, which is exactly the `max` given to the avatar stack. The 312 in the section's
 * subtitle is plain text and doesn't follow this list.
 */
const NEWCOMERS = [ilvo, yelo, umlo, oneli, ruvi]

/**
 * The type is written out because TypeScript would otherwise infer arrays of `string | number`,
 * and the destructured kind and seed would not fit the props of `Scene`. The kind is also the
 * React key, so a kind may appear once.
 */
const MEDIA: [SceneKind, number][] = [
  ['peaks', 11],
  ['aurora', 12],
  ['city', 13],
]

/** The home page of a community. */
export function CommunityHomeScreen() {
  // One community feeds the whole page: `id` marks the rail, and `name` goes into the panel's
  // label and both voice room cards. The sidebar picks its community by itself, also the first in
  // the list, so choosing another one here alone would make the two disagree.
  const { id, name } = SAMPLE_COMMUNITIES[0]!
  return (
    <ScreenFrame>
      <ScreenRail active={id} />
      <ScreenChannelSidebar home />
      <ScreenPanel aria-label={`${name} ana sayfası`}>
        <div className="screen-community">
          <ScreenHero />
          <div className="screen-community-columns">
            <div className="screen-column">
              <ScreenSection title="Öne çıkan kanallar" more="Kanallara göz at">
                <ChannelPicks />
              </ScreenSection>
              <ScreenSection title="Duyuru" sub="#duyurular · 2 saat önce">
                <Announcement />
              </ScreenSection>
              <ScreenSection title="Popüler sohbetler">
                <ForumPicks />
              </ScreenSection>
            </div>
            <div className="screen-column">
              <ScreenSection title="Aktif sesli odalar">
                <VoiceRoomCard
                  name="Oyun Odası"
                  community={name}
                  live
                  people={[people.pirel, people.nuve, people.tiko]}
                  onJoin={doNothing}
                />
                <VoiceRoomCard name="Sohbet" community={name} people={TALKERS} onJoin={doNothing} />
              </ScreenSection>
              <ScreenSection title="Yaklaşan" more="Etkinlikler">
                <EventCard {...TOURNAMENT_OPENING} when="Pazartesi 20:00" />
              </ScreenSection>
              <ScreenSection
                title="Son medya"
                action={
                  <Button size="sm" variant="ghost">
                    Tümü
                  </Button>
                }
              >
                <ScreenColumns count={3}>
                  {MEDIA.map(([kind, seed]) => (
                    <div key={kind} className="screen-media">
                      <Scene kind={kind} seed={seed} />
                    </div>
                  ))}
                </ScreenColumns>
              </ScreenSection>
              <ScreenSection title="Yeni üyeler" sub="bu hafta 312">
                <div className="screen-row">
                  <AvatarStack people={NEWCOMERS} size={30} max={5} />
                  <Button size="sm" variant="secondary" icon="emoji">
                    Hoş geldin de
                  </Button>
                </div>
              </ScreenSection>
            </div>
          </div>
        </div>
      </ScreenPanel>
    </ScreenFrame>
  )
}

/**
 * Shared by the channel picks and the forum rows, so a change of icon size shows in both.
 */
const IconTile = ({ icon }: { icon: IconName }) => (
  <span className="screen-icon">
    <Icon name={icon} size={18} />
  </span>
)

/**
 * `who` is an identifier, and the avatar and the bold name look it up separately with the same
 * result. A misspelt one raises no error: `samplePerson` falls back to the first sample person, so
 * the card would show the wrong author. The channel name is the React key and must not repeat.
 */
const ChannelPicks = () => (
  <ScreenColumns count={3}>
    {SAMPLE_CHANNEL_PICKS.map(({ icon, name, desc, who, text, meta }) => (
      <div key={name} className="qv-card is-interactive screen-pick">
        <div className="screen-row">
          <IconTile icon={icon} />
          <div className="screen-fill">
            <div className="qv-t-label qv-truncate">{name}</div>
            <div className="qv-t-caption qv-c-3 qv-truncate">{desc}</div>
          </div>
        </div>
        <div className="screen-pick-last qv-t-sm">
          <Avatar person={samplePerson(who)} size={22} decorative />
          <span>
            <b>{samplePerson(who).name}</b> {text}
          </span>
        </div>
        <div className="qv-t-caption qv-c-link">{meta}</div>
      </div>
    ))}
  </ScreenColumns>
)

/**
 * The author is the sample viewer, and the role colour and badge beside the name are set by hand,
 * not read from the person. The reactions get fixed counts and no handlers, so 214 and 96 stay as
 * written.
 */
const Announcement = () => (
  <div className="qv-card is-interactive screen-announcement">
    <Scene kind="arena" seed={9} />
    <div className="screen-announcement-text">
      <div className="screen-row">
        <Avatar person={SAMPLE_ME} size={24} decorative />
        <b style={{ color: 'var(--role-violet)' }}>{SAMPLE_ME.name}</b>
        <Badge tone="accent">Yönetici</Badge>
      </div>
      <div className="qv-t-h3">Bahar Turnuvası kayıtları açıldı 🏆</div>
      <p className="qv-t-sm qv-c-2">
        Takımını kur ve 24 Nisan’a kadar kaydını yap. Eşleşmeler ve kurallar #turnuva kanalında duyurulacak.
      </p>
      <div className="screen-row">
        <Reaction emoji="🔥" count={214} mine />
        <Reaction emoji="🎮" count={96} />
        <span className="screen-fill" />
        <Button size="sm" variant="secondary" iconRight="chevron-right">
          Devamını oku
        </Button>
      </div>
    </div>
  </div>
)

/**
 * Returns a bare array, so the rows become direct children of the section and take their spacing
 * from it; that is also why each row needs a key, here its title. The `#` is added in the markup,
 * so a fixture's `channel` must come without it. The time of the last reply is the same text in
 * every row.
 */
const ForumPicks = () =>
  SAMPLE_FORUM_PICKS.map(({ icon, title, channel, users, replies }) => (
    <div key={title} className="screen-row">
      <IconTile icon={icon} />
      <div className="screen-fill">
        <div className="qv-t-label qv-truncate">{title}</div>
        <div className="qv-t-caption qv-c-3">#{channel} · son yanıt 4 dk önce</div>
      </div>
      <AvatarStack people={samplePeople(users)} size={22} />
      <span className="screen-replies qv-t-sm qv-c-3">{replies}</span>
    </div>
  ))
