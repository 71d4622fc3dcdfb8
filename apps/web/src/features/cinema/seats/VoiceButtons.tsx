/*
 * Offers one button to join the voice room and, once the user is in it, buttons for microphone,
 * sound and camera. `useSalonVoice` decides between the two. The buttons hold no state: they read
 * the shared voice stores and call their actions, so they agree with other controls that use these
 * stores.
 */
import { IconButton } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { toggleCamera } from '../../voice'
import { useSalonVoice } from '../useSalonVoice'

/** Buttons to join the voice room beside the film, and to mute and leave it. */
export function VoiceButtons() {
  const { t } = useI18nNamespace('cinema')
  const voice = useSalonVoice()
  if (!voice.isIn) return <IconButton round size="lg" icon="mic" label={t('voice.join')} onClick={voice.join} />
  return (
    <>
      <MicrophoneButton />
      <DeafenButton />
      <CameraButton />
    </>
  )
}

/**
 * Exported because the stage of a showing gives it to speakers without the other two buttons. The
 * icon shows the present state, the label what a click will do.
 */
export function MicrophoneButton() {
  const { t } = useI18nNamespace('cinema')
  const { micOff, toggleMic } = useVoiceSelfStore()
  return (
    <IconButton
      round
      size="lg"
      icon={micOff ? 'mic-off' : 'mic'}
      label={t(micOff ? 'voice.unmute' : 'voice.mute')}
      active={micOff}
      onClick={toggleMic}
    />
  )
}

function DeafenButton() {
  const { t } = useI18nNamespace('cinema')
  const { deafened, toggleDeafen } = useVoiceSelfStore()
  return (
    <IconButton
      round
      size="lg"
      icon={deafened ? 'deafen' : 'headphones'}
      label={t(deafened ? 'voice.undeafen' : 'voice.deafen')}
      active={deafened}
      onClick={toggleDeafen}
    />
  )
}

function CameraButton() {
  const { t } = useI18nNamespace('cinema')
  // The camera belongs to the voice session, unlike microphone and sound, which come from the
  // user's own voice settings.
  const isOn = useVoiceSessionStore((state) => state.cameraOn)
  return (
    <IconButton
      round
      size="lg"
      icon={isOn ? 'camera' : 'camera-off'}
      label={t(isOn ? 'voice.cameraOff' : 'voice.cameraOn')}
      onClick={() => void toggleCamera()}
    />
  )
}
