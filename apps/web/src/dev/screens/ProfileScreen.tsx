/*
 * Draws one friend's full profile page: banner, identity row, tabs, and two columns with personal
 * facts on the left and activity, gallery and mutual contacts on the right. The identity row, the
 * sidebar and the panel's label read the same person constant, while the cards take their content
 * from constants or text written in place. No state is kept, so the first tab stays open.
 */
import {
  ActivityCard,
  Avatar,
  AvatarStack,
  Button,
  Chip,
  CommunityIcon,
  Icon,
  IconButton,
  Scene,
  type SceneKind,
  Tabs,
} from '@kelva/ui'
import '@kelva/ui/components/Card/Card.css'
import type { CSSProperties, ReactNode } from 'react'
import { LISTENING, PLAYING } from '../sample/activities'
import { sampleCommunity } from '../sample/communities'
import { people } from '../sample/people'
import { PROFILE_TABS } from '../sample/profile'
import { SAMPLE_ACCENT, SAMPLE_CONNECTIONS, SAMPLE_PROFILE_BADGES } from './fixtures'
import { ScreenFrame, ScreenRail } from './ScreenFrame'
import { ScreenColumns, ScreenPanel, ScreenSection } from './ScreenPanel'
import { ScreenPersonalSidebar } from './ScreenPersonalSidebar'
import './profile.css'

/**
 * Changing this person changes the name, handle, avatar, panel label and the highlighted direct
 * message. The pronouns, the text under `Hakkında`, the tags, the accounts and the mutual lists do
 * not follow and need their own edit.
 */
const PERSON = people.pirel
/**
 * These six are the mutual friends handed to the avatar stack, whose `max` is 5, so the list runs
 * one past the limit. The 12 in that card's title is typed separately.
 */
const { nuve, tiko, ferin, obel, suvo, lirya } = people

const TAGS = ['Fotoğraf', 'Oyun', 'Tasarım', 'Doğa']
/**
 * The position decides the seed: `peaks` gets 21 + 0 = 21 and `nebula` 21 + 7 = 28. Inserting a
 * kind in the middle shifts the seed of every later picture, so append to keep the others as they
 * are. Eight kinds fill two rows of four. A kind is also the React key and may not repeat.
 */
const GALLERY: SceneKind[] = ['peaks', 'aurora', 'forest', 'ocean', 'dunes', 'city', 'dusk', 'nebula']
const FIRST_SEED = 21
/**
 * Three entries, in step with the hand-written `count="3"` on the card that shows them; the
 * caption next to the icons names the first two.
 */
const MUTUAL_COMMUNITIES = ['pixel-world', 'game-lab', 'gece-ekibi'].map(sampleCommunity)

/** The full profile page of a friend. */
export function ProfileScreen() {
  // The cast is needed because React's style type does not know custom properties such as
  // `--profile-accent`. The property is set on the panel, so everything inside it inherits the
  // colour. `value="o"` has to match a `value` in `PROFILE_TABS`, and with no change handler it
  // stays fixed.
  return (
    <ScreenFrame>
      <ScreenRail home="home" />
      <ScreenPersonalSidebar active="friends" activeDm={PERSON.id} />
      <ScreenPanel
        aria-label={`${PERSON.name} profili`}
        className="screen-profile"
        style={{ '--profile-accent': SAMPLE_ACCENT } as CSSProperties}
      >
        <div className="qv-profile-banner">
          <Scene kind="forest" seed={8} />
        </div>
        <Identity />
        <div className="screen-profile-tabs">
          <Tabs variant="underline" label="Profil bölümleri" items={PROFILE_TABS} value="o" />
        </div>
        <div className="screen-profile-columns">
          <div className="screen-column" style={{ gap: 12 }}>
            <About />
            <Accounts />
          </div>
          <div className="screen-column" style={{ gap: 20 }}>
            <ScreenSection title="Şu an">
              <ScreenColumns count={2}>
                <ActivityCard
                  activity={PLAYING}
                  action={
                    <Button size="sm" variant="secondary">
                      Katıl
                    </Button>
                  }
                />
                <ActivityCard activity={LISTENING} progress={64} />
              </ScreenColumns>
            </ScreenSection>
            <ScreenSection title="Profil galerisi" sub="12 görsel" more="Tümü">
              <ScreenColumns count={4}>
                {GALLERY.map((kind, index) => (
                  <div key={kind} className="screen-photo">
                    <Scene kind={kind} seed={FIRST_SEED + index} />
                  </div>
                ))}
              </ScreenColumns>
            </ScreenSection>
            <ScreenColumns count={2}>
              <Shared title="Ortak arkadaşlar" count="12">
                <AvatarStack people={[nuve, tiko, ferin, obel, suvo, lirya]} size={32} max={5} />
              </Shared>
              <Shared title="Ortak topluluklar" count="3">
                {MUTUAL_COMMUNITIES.map((community) => (
                  <CommunityIcon key={community.id} community={community} size={32} radius={10} />
                ))}
                <span className="qv-t-caption qv-c-3">Pixel World, Game Lab…</span>
              </Shared>
            </ScreenColumns>
          </div>
        </div>
      </ScreenPanel>
    </ScreenFrame>
  )
}

/**
 * The badge's icon name is its React key, so two badges can't share an icon. Its label is given as
 * the `title` of the wrapping span, because the mark itself shows no text. The `@` is added here,
 * so a person's `handle` is stored without it.
 */
const Identity = () => (
  <div className="qv-profile-id">
    <Avatar person={PERSON} size={136} status="online" decorative />
    <div className="screen-fill">
      <h1 className="qv-t-display">
        {PERSON.name}
        {SAMPLE_PROFILE_BADGES.map(({ icon, label }) => (
          <span key={icon} className="screen-badge" title={label}>
            <Icon name={icon} size={16} />
          </span>
        ))}
      </h1>
      <div className="screen-profile-facts qv-c-2">
        @{PERSON.handle} · o/onu ·
        <span className="screen-friends-mark">
          <Icon name="friends" size={16} />
          Arkadaşsınız
        </span>
      </div>
    </div>
    <Button icon="messages">Mesaj</Button>
    <Button variant="secondary" icon="phone">
      Ara
    </Button>
    <IconButton icon="camera" size="lg" label="Görüntülü ara" className="screen-profile-tool" />
    <IconButton icon="more" size="lg" label="Daha fazla" className="screen-profile-tool" />
  </div>
)

/**
 * The two membership dates are plain text. The second line looks up its community for the icon but
 * writes the name by hand, so a renamed community needs an edit here too.
 */
const About = () => (
  <div className="qv-card screen-card">
    <h2 className="qv-t-h3">Hakkında</h2>
    <p className="qv-c-2">Işığı ve sessiz anları kovalıyorum.</p>
    <div className="screen-tags">
      {TAGS.map((tag) => (
        <Chip key={tag} tag>
          {tag}
        </Chip>
      ))}
    </div>
    <hr className="qv-hr" />
    <div className="screen-since qv-t-sm qv-c-2">
      <Icon name="sparkle" size={16} />
      KELVA üyesi · Mart 2025
    </div>
    <div className="screen-since qv-t-sm qv-c-2">
      <CommunityIcon community={sampleCommunity('pixel-world')} size={16} radius={5} />
      Pixel World üyesi · Nisan 2025
    </div>
  </div>
)

/**
 * Rows are keyed by `service`, so a second account on the same service would need another key.
 */
const Accounts = () => (
  <div className="qv-card screen-card">
    <h2 className="qv-t-h3">Bağlantılar</h2>
    {SAMPLE_CONNECTIONS.map(({ icon, service, handle }) => (
      <div key={service} className="screen-row">
        <span className="screen-icon">
          <Icon name={icon} size={18} />
        </span>
        <div className="screen-fill">
          <div className="qv-t-label">{handle}</div>
          <div className="qv-t-caption qv-c-3">{service}</div>
        </div>
        <Icon name="external" size={16} className="qv-c-3" />
      </div>
    ))}
  </div>
)

/**
 * `count` is a string printed after the title and is not derived from `children`; whoever adds or
 * removes a child has to adjust it.
 */
const Shared = ({ title, count, children }: { title: string; count: string; children: ReactNode }) => (
  <div className="qv-card screen-card">
    <h2 className="qv-t-h3">
      {title} <span className="qv-c-3">{count}</span>
    </h2>
    <div className="screen-since">{children}</div>
  </div>
)
