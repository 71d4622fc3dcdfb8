import { lazyComponent } from '../../core/frame/lazyCode'

/** The page of a voice room or stage; for its props see `room/VoiceRoomView`. */
export const VoiceRoomView = lazyComponent(
  () => import('./room/VoiceRoomView').then((module) => module.VoiceRoomView),
  ['voice', 'recordings', 'community'],
)

/** The call of a conversation; see `calls/CallPanel`. */
export const CallPanel = lazyComponent(() => import('./calls/CallPanel').then((module) => module.CallPanel), ['voice'])

// For pages that contain a voice room among other things.
export const RoomGrid = lazyComponent(() => import('./room/RoomGrid').then((module) => module.RoomGrid), ['voice'])
export const CallControls = lazyComponent(
  () => import('./controls/CallControls').then((module) => module.CallControls),
  ['voice'],
)

// Most rooms are never recorded.
export const RecordingBar = lazyComponent(
  () => import('./recordings/RecordingBar').then((module) => module.RecordingBar),
  ['recordings'],
)
export const RecordingControls = lazyComponent(
  () => import('./recordings/RecordingControls').then((module) => module.RecordingControls),
  ['recordings'],
)

export const ShareSettingsDialog = lazyComponent(
  () => import('./share/ShareSettingsDialog').then((module) => module.ShareSettingsDialog),
  ['voice'],
)
