/*
 * Turns the sample screens into gallery stories that share one group and one background. Each is
 * wrapped in the viewport that clips it to window size.
 */
import type { GalleryStory } from '../story'
import { AppShellScreen } from './AppShellScreen'
import { CommunityHomeScreen } from './CommunityHomeScreen'
import { HomeScreen } from './HomeScreen'
import { MasterChatScreen } from './MasterChatScreen'
import { ProfileScreen } from './ProfileScreen'
import { screenViewport } from './ScreenFrame'
import { VoiceRoomScreen } from './VoiceRoomScreen'

/**
 * The const assertion keeps each row a tuple; without it the component's type would blur into a
 * union with string, and it could not be used as an element.
 */
const SCREENS = [
  ['AppShellScreen', 'App Shell', AppShellScreen],
  ['MasterChatScreen', 'Master Chat', MasterChatScreen],
  ['HomeScreen', 'KELVA Home', HomeScreen],
  ['CommunityHomeScreen', 'Community Home', CommunityHomeScreen],
  ['VoiceRoomScreen', 'Voice Room', VoiceRoomScreen],
  ['ProfileScreen', 'Full Profile', ProfileScreen],
] as const

export const SCREEN_STORIES: readonly GalleryStory[] = SCREENS.map(([id, title, Screen]) => ({
  id,
  group: 'Screens',
  title,
  surface: 'base',
  // The capital letter of Screen makes JSX treat it as a component and not as an HTML tag.
  render: () => screenViewport(<Screen />),
}))
