/*
 * Lists the gallery entries for the navigation and voice parts of the kit. Each entry is plain
 * data, with an identifier, a group and a title, plus a `render` function that builds its element
 * only when called, so loading the list draws nothing. Most entries hand over to a story component
 * of their own; the community header, the connection levels and the title bar are written inline.
 * An entry without `surface` leaves that choice to whoever reads the list.
 */
import { CommunityHeader, ConnectionQuality } from '@kelva/ui'
import { TitleBar } from '../../shell/desktop/TitleBar'
import { sampleCommunity } from '../sample/communities'
import { SAMPLE_COMMUNITY_MENU } from '../sample/menus'
import type { GalleryStory } from '../story'
import { ChannelRowStory } from './ChannelRowStory'
import { RailFolderStory } from './RailFolderStory'
import { RailItemStory } from './RailItemStory'
import { RailStory } from './RailStory'
import { TopbarStory } from './TopbarStory'
import { UserDockStory } from './UserDockStory'
import { VoiceChannelStory } from './VoiceChannelStory'
import { VoiceConnectedStory } from './VoiceConnectedStory'
import './navigation.css'

/**
 * Each level with the text beside it. `as const` keeps the levels as the literals 'good', 'fair'
 * and 'poor'; as plain strings they would no longer fit a `level` prop that takes named levels.
 */
const CONNECTIONS = [
  ['good', 'İyi · 28 ms'],
  ['fair', 'Orta · 140 ms'],
  ['poor', 'Zayıf · paket kaybı %8'],
] as const

/** The rail, the sidebars and the bars over pages. */
export const NAVIGATION_STORIES: readonly GalleryStory[] = [
  { id: 'Rail', group: 'Navigation', title: 'Rail', surface: 'base', render: () => <RailStory /> },
  { id: 'RailItem', group: 'Navigation', title: 'RailItem', surface: 'base', render: () => <RailItemStory /> },
  { id: 'RailFolder', group: 'Navigation', title: 'RailFolder', surface: 'base', render: () => <RailFolderStory /> },
  {
    id: 'CommunityHeader',
    group: 'Navigation',
    title: 'CommunityHeader',
    render: () => (
      <div className="sidebar-top">
        <CommunityHeader community={sampleCommunity('pixel-world')} menuItems={SAMPLE_COMMUNITY_MENU} />
      </div>
    ),
  },
  { id: 'ChannelRow', group: 'Navigation', title: 'ChannelRow', surface: 'panel', render: () => <ChannelRowStory /> },
  {
    id: 'VoiceChannel',
    group: 'Navigation',
    title: 'VoiceChannel',
    surface: 'panel',
    render: () => <VoiceChannelStory />,
  },
  { id: 'UserDock', group: 'Navigation', title: 'UserDock', surface: 'panel', render: () => <UserDockStory /> },
  {
    id: 'VoiceConnected',
    group: 'Voice',
    title: 'VoiceConnected',
    surface: 'panel',
    render: () => <VoiceConnectedStory />,
  },
  {
    id: 'ConnectionQuality',
    group: 'Voice',
    title: 'ConnectionQuality',
    // The level doubles as the React key, so a level may stand in `CONNECTIONS` once at most.
    render: () => (
      <div className="qv-stage col">
        {CONNECTIONS.map(([level, text]) => (
          <span key={level} className="story-row qv-t-sm">
            <ConnectionQuality level={level} /> {text}
          </span>
        ))}
      </div>
    ),
  },
  { id: 'Topbar', group: 'Navigation', title: 'Topbar', render: () => <TopbarStory /> },
  {
    id: 'TitleBar',
    group: 'Navigation',
    title: 'TitleBar',
    surface: 'base',
    render: () => (
      // It belongs to the windows of computers; a narrower page scrolls it.
      <div style={{ minWidth: 720 }}>
        <TitleBar update />
      </div>
    ),
  },
]
