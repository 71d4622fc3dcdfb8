import type { GalleryStory } from '../story'
import { ChannelRowStory } from './ChannelRowStory'
import { RailFolderStory } from './RailFolderStory'
import { RailItemStory } from './RailItemStory'
import { RailStory } from './RailStory'
import { UserDockStory } from './UserDockStory'
import { VoiceConnectedStory } from './VoiceConnectedStory'

export const NAVIGATION_STORIES: readonly GalleryStory[] = [
  { id: 'Rail', group: 'Navigation', title: 'Rail', surface: 'base', render: () => <RailStory /> },
  { id: 'RailItem', group: 'Navigation', title: 'RailItem', surface: 'base', render: () => <RailItemStory /> },
  { id: 'RailFolder', group: 'Navigation', title: 'RailFolder', surface: 'base', render: () => <RailFolderStory /> },
  { id: 'CommunityHeader', group: 'Navigation', title: 'CommunityHeader', render: () => null },
  { id: 'ChannelRow', group: 'Navigation', title: 'ChannelRow', surface: 'panel', render: () => <ChannelRowStory /> },
  { id: 'VoiceChannel', group: 'Navigation', title: 'VoiceChannel', surface: 'panel', render: () => null },
  { id: 'UserDock', group: 'Navigation', title: 'UserDock', surface: 'panel', render: () => <UserDockStory /> },
  {
    id: 'VoiceConnected',
    group: 'Voice',
    title: 'VoiceConnected',
    surface: 'panel',
    render: () => <VoiceConnectedStory />,
  },
  { id: 'ConnectionQuality', group: 'Voice', title: 'ConnectionQuality', render: () => null },
  { id: 'Topbar', group: 'Navigation', title: 'Topbar', render: () => null },
  { id: 'TitleBar', group: 'Navigation', title: 'TitleBar', surface: 'base', render: () => null },
]
