/*
 * Shows four switches for how the voice is processed, each of which saves its own field as a small
 * patch. The stored preferences are combined with two outside facts: whether enhanced suppression
 * is supported here, and whether the voice session reports that it failed. While enhanced
 * suppression is on and has not failed, it stands in for the browser's own noise suppression, so
 * that switch is shown off and locked.
 */
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { Banner } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { SettingsBlock, SwitchRow } from '../../../shell/settingsKit'
import { denoiseEnabled, denoiseSupported } from '../engine/denoise'

/** The processing of the voice before it is sent. */
export function Processing({ voice }: { voice: VoicePrefs }) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  // The selector yields a boolean, so other changes in the voice session do not render this block
  // again.
  const hasFailed = useVoiceSessionStore(({ denoise }) => denoise === 'failed')
  const isSupported = denoiseSupported()
  const isEnhanced = denoiseEnabled(voice)
  // Only the display changes, not the stored value: with noiseSuppression true and enhanced on,
  // the browser's switch reads off, and it reads on again and is unlocked once the session turns
  // to 'failed'.
  const replacesBrowsers = isEnhanced && !hasFailed
  return (
    <SettingsBlock id="vs-processing" title={t('settings.processingTitle')} description={t('settings.processingHelp')}>
      <SwitchRow
        label={t('settings.echo')}
        checked={voice.echoCancellation}
        onChange={(echoCancellation) => void save({ voice: { echoCancellation } })}
      />
      <SwitchRow
        label={t('settings.noise')}
        description={t(replacesBrowsers ? 'settings.noiseByEnhanced' : 'settings.noiseHelp')}
        checked={voice.noiseSuppression && !replacesBrowsers}
        disabled={replacesBrowsers}
        onChange={(noiseSuppression) => void save({ voice: { noiseSuppression } })}
      />
      <SwitchRow
        label={t('settings.agc')}
        checked={voice.autoGainControl}
        onChange={(autoGainControl) => void save({ voice: { autoGainControl } })}
      />
      <SwitchRow
        label={t('settings.enhancedNoise')}
        description={t(isSupported ? 'settings.enhancedNoiseHelp' : 'settings.enhancedNoiseUnsupported')}
        checked={isEnhanced}
        disabled={!isSupported}
        onChange={(enhancedNoiseSuppression) => void save({ voice: { enhancedNoiseSuppression } })}
      />
      {isEnhanced && hasFailed && (
        <Banner tone="warning" icon="warning">
          {t('settings.enhancedNoiseFailed')}
        </Banner>
      )}
    </SettingsBlock>
  )
}
