/** What the rest of the application may use of voice. */
export { VoiceRoomView } from './lazyViews'
