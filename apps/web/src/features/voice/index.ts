/** What the rest of the application may use of voice. */
export { DmCallButtons } from './calls/DmCallButtons'
export { DmCallPanel } from './calls/DmCallPanel'
export { CallControls, RoomGrid, VoiceRoomView } from './lazyViews'
export { stageAction } from './room/api'
export {
  joinVoice,
  startCall,
  toggleCamera,
  toggleScreenShare,
  voiceControllerIfLoaded,
  watchStream,
} from './runtime'
export { loadVoiceSection } from './settingsSection'
export { TrackVideo } from './TrackVideo'
