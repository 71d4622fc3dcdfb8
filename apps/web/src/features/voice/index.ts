/** What the rest of the application may use of voice. */
export { DmCallButtons } from './calls/DmCallButtons'
export { DmCallPanel } from './calls/DmCallPanel'
export { VoiceRoomView } from './lazyViews'
