/*
 * Shows a mute button and a slider for either the film or a watched screen. Both share the volume
 * in the salon store, but each has its own mute: the film's lies in that store, the stream's is
 * set through the voice controller.
 */
import { IconButton, Slider } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { voiceControllerIfLoaded } from '../../voice'
import { AUDIBLE_VOLUME } from '../filmVolume'
import { useSalonStore } from '../salonStore'
import './controls.css'

interface FilmVolumeControlProps {
  /** The sound of the watched screen instead of the film's. */
  stream?: boolean
}

/** The volume of the film for this viewer. The player gets it from the ducking, which lowers it while people talk. */
export function FilmVolumeControl({ stream = false }: FilmVolumeControlProps) {
  const { t } = useI18nNamespace('cinema')
  const volume = useSalonStore((state) => state.volume)
  const isFilmMuted = useSalonStore((state) => state.muted)
  const isStreamMuted = useVoiceSessionStore((state) => state.streamMuted)
  const { setVolume, toggleMute } = useSalonStore.getState()
  const isMuted = stream ? isStreamMuted : isFilmMuted
  // A volume of 0 counts as silent too, so the button then offers to unmute.
  const isSilent = isMuted || volume === 0
  const muteStream = (muted: boolean) => voiceControllerIfLoaded()?.setStreamMuted(muted)

  function toggle() {
    if (!stream) return toggleMute()
    // Lifting the mute alone would stay inaudible at volume 0. isSilent still holds the value from
    // before this call, so the next line unmutes.
    if (volume === 0) setVolume(AUDIBLE_VOLUME)
    muteStream(!isSilent)
  }

  function change(next: number) {
    setVolume(next)
    // Dragging a muted stream's slider above 0 also lifts its mute; otherwise the slider would
    // stay at 0.
    if (stream && isMuted && next > 0) muteStream(false)
  }

  return (
    <div className="cin-volume">
      <IconButton
        icon={isSilent ? 'speaker-off' : 'speaker'}
        label={t(isSilent ? 'controls.unmute' : 'controls.mute')}
        active={isSilent}
        onClick={toggle}
      />
      <Slider
        label={t('controls.volume')}
        value={isMuted ? 0 : volume}
        step={5}
        width={104}
        format={(pct) => t('controls.volumeValue', { pct })}
        onValueChange={change}
      />
    </div>
  )
}
