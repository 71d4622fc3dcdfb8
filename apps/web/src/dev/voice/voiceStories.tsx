import type { GalleryStory } from '../story'
import { CallDockStory } from './CallDockStory'
import { LevelMeterStory } from './LevelMeterStory'
import { MiniStreamStory } from './MiniStreamStory'
import { StageBarStory } from './StageBarStory'
import { VoiceTileStory } from './VoiceTileStory'

export const VOICE_STORIES: readonly GalleryStory[] = [
  { id: 'LevelMeter', group: 'Voice', title: 'LevelMeter', render: () => <LevelMeterStory /> },
  { id: 'VoiceTile', group: 'Voice', title: 'VoiceTile', render: () => <VoiceTileStory /> },
  { id: 'CallDock', group: 'Voice', title: 'CallDock', render: () => <CallDockStory /> },
  { id: 'VoiceRoomCard', group: 'Voice', title: 'VoiceRoomCard', render: () => null },
  { id: 'MiniStream', group: 'Voice', title: 'MiniStream', render: () => <MiniStreamStory /> },
  { id: 'StageBar', group: 'Voice', title: 'StageBar', render: () => <StageBarStory /> },
]
