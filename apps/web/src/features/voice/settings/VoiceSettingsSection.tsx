/*
 * Builds the voice settings page once the settings are loaded, and owns the one microphone behind
 * its meters. A counter from useMicrophoneSwitch drives useMicrophone, whose result goes down to
 * the microphone test and the input mode; both can switch it on through the same setter.
 * Preferences flow down as `voice`, and changes go back as patches that name a single field.
 */
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { isIosDevice } from '../../../core/host/config'
import { percentText } from '../../../core/texts/i18n'
import {
  canSelectOutputDevice,
  microphonePermission,
  resolveDeviceId,
  useDeviceLists,
} from '../../../core/voice/devices'
import { selectIsInVoice, useVoiceSessionStore } from '../../../core/voice/session'
import { DebouncedSlider, SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'
import { CameraPreview } from './CameraPreview'
import { DeviceSelect } from './DeviceSelect'
import { InputMode } from './InputMode'
import { JoinChoice } from './JoinChoice'
import { MicTest } from './MicTest'
import { PerUserVolumes } from './PerUserVolumes'
import { Processing } from './Processing'
import { useMicrophone } from './useMicrophone'
import './voiceSettings.css'

/** The settings for the user's own sound and picture in rooms and calls, and for the sound of the others. */
export function VoiceSettingsSection() {
  return <SettingsLoader>{({ voice }) => <VoiceSettingsForm voice={voice} />}</SettingsLoader>
}

function VoiceSettingsForm({ voice }: { voice: VoicePrefs }) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  const devices = useDeviceLists()
  // All meters on the page share one microphone: some browsers do not open a second one.
  const [attempt, setIsMicOn] = useMicrophoneSwitch()
  const microphone = useMicrophone(attempt, voice)
  // Already true while the browser is still asking for permission, when there is neither a
  // microphone nor an error. An error makes it false, so the next press counts as turning on and
  // starts a new attempt.
  const isMicOn = attempt > 0 && !microphone.error
  return (
    <>
      <Devices voice={voice} devices={devices} />
      <MicTest microphone={microphone} voice={voice} isOn={isMicOn} onToggle={setIsMicOn} />
      <InputMode
        voice={voice}
        analyser={microphone.mic?.analyser}
        isMicOn={isMicOn}
        onStartMic={() => setIsMicOn(true)}
      />
      <Processing voice={voice} />
      <SettingsBlock id="vs-video" title={t('settings.videoTitle')}>
        <DeviceSelect kind="videoinput" label={t('settings.camera')} voice={voice} devices={devices.videoinput} />
        <CameraPreview deviceId={resolveDeviceId('videoinput', voice.cameraDeviceId, devices.videoinput)} />
      </SettingsBlock>
      <PerUserVolumes userVolumes={voice.userVolumes} />
      <SettingsBlock id="vs-privacy" title={t('settings.privacyTitle')}>
        <SwitchRow
          label={t('settings.e2eeIndicator')}
          description={t('settings.e2eeIndicatorHelp')}
          checked={voice.e2eeIndicator}
          onChange={(e2eeIndicator) => void save({ voice: { e2eeIndicator } })}
        />
      </SettingsBlock>
    </>
  )
}

/** If the microphone is already allowed, its level is shown at once. */
function useMicrophoneSwitch() {
  // A counter and not a boolean: if attempt 1 fails, turning on again gives 2, and the changed
  // number makes useMicrophone run again. Setting true over true would change nothing.
  const [attempt, setAttempt] = useState(0)
  // Runs once when the page opens and takes a snapshot of the session; joining a room later does
  // not run it again.
  useEffect(() => {
    // Safari would take the microphone away from a running call.
    const isTaken = navigator.vendor.startsWith('Apple') && selectIsInVoice(useVoiceSessionStore.getState())
    if (isTaken) return
    // The permission query may answer after the page was left, and its result must then be
    // ignored.
    let isOpen = true
    void microphonePermission().then((permission) => {
      // Any state but 'granted' is left alone, since opening would bring up the browser's question
      // unasked. `before || 1` keeps a count the user raised in the meantime: 0 becomes 1, but 2
      // stays 2.
      if (isOpen && permission === 'granted') setAttempt((before) => before || 1)
    })
    return () => {
      isOpen = false
    }
  }, [])
  // Off always returns to 0, at which useMicrophone closes the device; on after that gives 1,
  // which again differs from 0.
  const setIsOn = (on: boolean) => setAttempt(on ? attempt + 1 : 0)
  return [attempt, setIsOn] as const
}

function Devices({ voice, devices }: { voice: VoicePrefs; devices: ReturnType<typeof useDeviceLists> }) {
  const { t } = useTranslation('voice')
  // Where the output cannot be chosen, the select stays visible but locked, with a help text
  // giving the reason.
  const canSelectOutput = canSelectOutputDevice()
  return (
    <SettingsBlock id="vs-devices" title={t('settings.voiceTitle')}>
      <div className="vs-devices">
        <DeviceSelect kind="audioinput" label={t('settings.inputDevice')} voice={voice} devices={devices.audioinput} />
        <DeviceSelect
          kind="audiooutput"
          label={t('settings.outputDevice')}
          voice={voice}
          devices={devices.audiooutput}
          disabled={!canSelectOutput}
          help={canSelectOutput ? undefined : t('settings.outputUnsupported')}
        />
        <Volume setting="inputVolume" voice={voice} />
        {isIosDevice ? (
          <p className="vs-note qv-t-caption qv-c-3">{t('settings.outputVolumeIos')}</p>
        ) : (
          <Volume setting="outputVolume" voice={voice} />
        )}
      </div>
      <JoinChoice />
      {devices.audioinput.length === 0 && <p className="vs-note qv-t-caption qv-c-3">{t('settings.noDevicesYet')}</p>}
    </SettingsBlock>
  )
}

/**
 * `setting` serves as the preference's field, the patch's key and the end of the translation key,
 * so another volume needs the same name in all three. Values are percentages from 0 to 200 in
 * steps of 5; for the microphone, 150 becomes a gain of 1.5.
 */
function Volume({ setting, voice }: { setting: 'inputVolume' | 'outputVolume'; voice: VoicePrefs }) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  const label = t(`settings.${setting}`)
  return (
    <div className="vs-volume">
      <div className="vs-label">{label}</div>
      <DebouncedSlider
        label={label}
        value={voice[setting]}
        min={0}
        max={200}
        step={5}
        width="100%"
        format={percentText}
        onCommit={(volume) => void save({ voice: { [setting]: volume } })}
      />
    </div>
  )
}
