import type { GalleryStory } from '../story'
import { AvatarStory } from './AvatarStory'
import { CoverStory } from './CoverStory'
import { MemberListStory } from './MemberListStory'
import { MemberRowStory } from './MemberRowStory'
import { ProfileCardStory } from './ProfileCardStory'

export const IDENTITY_STORIES: readonly GalleryStory[] = [
  { id: 'Avatar', group: 'Identity', title: 'Avatar', render: () => <AvatarStory /> },
  { id: 'AvatarStack', group: 'Identity', title: 'AvatarStack', render: () => null },
  { id: 'PresenceDot', group: 'Identity', title: 'PresenceDot', render: () => null },
  { id: 'MemberRow', group: 'Identity', title: 'MemberRow', surface: 'panel', render: () => <MemberRowStory /> },
  { id: 'MemberList', group: 'Identity', title: 'MemberList', surface: 'panel', render: () => <MemberListStory /> },
  { id: 'ActivityCard', group: 'Identity', title: 'ActivityCard', render: () => null },
  { id: 'ProfileCard', group: 'Identity', title: 'ProfileCard', render: () => <ProfileCardStory /> },
  { id: 'Connections', group: 'Identity', title: 'Connections', render: () => null },
  { id: 'Portrait', group: 'Media', title: 'Portrait', render: () => null },
  { id: 'Emblem', group: 'Media', title: 'Emblem', render: () => null },
  { id: 'Scene', group: 'Media', title: 'Scene', render: () => null },
  { id: 'Cover', group: 'Brand', title: 'Cover', surface: 'base', render: () => <CoverStory /> },
]
