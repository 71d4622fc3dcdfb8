/** The settings section for microphone, speakers and camera; loaded separately. */
export const loadVoiceSection = () =>
  import('./settings/VoiceSettingsSection').then((module) => module.VoiceSettingsSection)
