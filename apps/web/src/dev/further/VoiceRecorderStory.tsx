/**
 * Draws nothing for the VoiceRecorder entry, as null is empty output.
 */
export function VoiceRecorderStory() {
  return null
}
