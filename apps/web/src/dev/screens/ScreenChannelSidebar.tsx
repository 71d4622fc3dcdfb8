/*
 * Draws the channel sidebar that several sample screens share, from one fixture list of categories
 * and channels. The props choose what stands out: the home link, a text channel or a voice room,
 * plus the hovered row and the collapsed categories. Voice channels with people in them open into
 * a participant list, and the other channels become simple rows. The dock at the bottom shows the
 * connection while `voice` is given.
 */
import {
  CategoryHeader,
  ChannelRow,
  CommunityHeader,
  NavRow,
  UserDock,
  VoiceChannel,
  VoiceConnected,
  type VoiceParticipantEntry,
} from '@kelva/ui'
import '@kelva/ui/components/Panel/Panel.css'
import { SAMPLE_COMMUNITIES } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { SAMPLE_ME, samplePerson } from '../sample/people'
import { SAMPLE_SIDEBAR, type SidebarItem } from './fixtures'
import './sidebars.css'

/** The voice room that the viewer is in. People go by identifier. */
export interface ScreenVoice {
  /**
   * Compared with the channel names in `SAMPLE_SIDEBAR`. A name that matches no voice channel
   * highlights no room, yet the dock still shows it.
   */
  room: string
  users: readonly string[]
  /**
   * One identifier at most; when left out, nobody in the joined room is speaking.
   */
  speaking?: string
  muted?: readonly string[]
  deafened?: readonly string[]
  sharing?: boolean
}

interface ScreenChannelSidebarProps {
  activeChannel?: string
  /** The community's home page is open. */
  home?: boolean
  voice?: ScreenVoice
  /** The channel under the pointer. */
  hoverChannel?: string
  /** The categories whose channels are hidden. */
  collapsed?: readonly string[]
}

const COMMUNITY = SAMPLE_COMMUNITIES[0]!

export function ScreenChannelSidebar({
  activeChannel = 'genel-sohbet',
  home = false,
  voice,
  hoverChannel,
  collapsed = [],
}: ScreenChannelSidebarProps) {
  // `activeChannel` has a default, so without this test `genel-sohbet` would stay highlighted next
  // to the home link or the joined room.
  const isTextOpen = !home && !voice
  return (
    <aside className="qv-panel screen-sidebar" aria-label="Topluluk gezinmesi">
      <CommunityHeader community={COMMUNITY} />
      <nav className="screen-sidebar-nav">
        <NavRow icon="home" label="Topluluk Ana Sayfası" active={home} />
        <NavRow icon="calendar" label="Etkinlikler" meta={<span className="qv-t-caption">3 yakında</span>} />
        <NavRow icon="list" label="Kanallara Göz At" />
      </nav>
      <hr className="qv-hr" />
      <div className="screen-sidebar-list">
        {SAMPLE_SIDEBAR.map(({ label, items }) => (
          <div key={label}>
            <CategoryHeader label={label} collapsed={collapsed.includes(label)} onAdd={doNothing} />
            {!collapsed.includes(label) &&
              items.map((item) =>
                item.type === 'voice' && (item.users || item.name === voice?.room) ? (
                  <VoiceRoom key={item.name} item={item} voice={voice} />
                ) : (
                  <ChannelRow
                    key={item.name}
                    type={item.type}
                    name={item.name}
                    unread={item.unread}
                    mentions={item.mentions}
                    muted={item.muted}
                    active={isTextOpen && item.name === activeChannel}
                    hover={item.name === hoverChannel}
                    onInvite={doNothing}
                    onSettings={doNothing}
                  />
                ),
              )}
          </div>
        ))}
      </div>
      <div className="screen-sidebar-dock">
        {voice && <VoiceConnected room={voice.room} community={COMMUNITY.name} ping={28} sharing={voice.sharing} />}
        <UserDock person={SAMPLE_ME} />
      </div>
    </aside>
  )
}

function VoiceRoom({ item, voice }: { item: SidebarItem; voice: ScreenVoice | undefined }) {
  const joined = voice?.room === item.name ? voice : undefined
  // The source is taken whole, never merged: in the joined room `voice.users` replaces the
  // fixture's users, and a missing `speaking` does not fall back to the fixture's. With neither
  // list present the room is drawn empty.
  const { users = [], speaking } = joined ?? item
  // `live` is read from the fixture item even in the joined room, while the muted and deafened
  // marks come from `voice` and are false without it. An identifier that belongs to nobody is
  // drawn as the first sample person.
  const participants = users.map(
    (id): VoiceParticipantEntry => ({
      person: samplePerson(id),
      speaking: id === speaking,
      live: id === item.live,
      muted: voice?.muted?.includes(id) ?? false,
      deafened: voice?.deafened?.includes(id) ?? false,
      me: voice !== undefined && id === SAMPLE_ME.id,
    }),
  )
  return (
    <VoiceChannel
      name={item.name}
      active={joined !== undefined}
      participants={participants}
      onInvite={doNothing}
      onSettings={doNothing}
    />
  )
}
