import { Segmented } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { SettingRow } from '../../../shell/settingsKit'
import { rememberPrejoin, requestMicrophone } from '../microphoneQuestion'

/** The answer to the question before the first room, as it stands: the microphone is on in the next one, or off. */
export function JoinChoice() {
  const { t } = useTranslation('voice')
  const { micOff, setMicOff } = useVoiceSelfStore()
  const [isAsking, setIsAsking] = useState(false)

  async function choose(choice: 'talk' | 'listen') {
    if (choice === 'listen') {
      rememberPrejoin('listen')
      return setMicOff(true)
    }
    setIsAsking(true)
    const answer = await requestMicrophone()
    setIsAsking(false)
    if (answer === 'granted') setMicOff(false)
    else emitVoiceNotice({ kind: answer === 'denied' ? 'mic-denied' : 'mic-unavailable' })
  }

  return (
    <SettingRow
      label={t('settings.joinChoice')}
      control={
        <Segmented
          label={t('settings.joinChoice')}
          value={micOff && !isAsking ? 'listen' : 'talk'}
          onValueChange={(choice) => void choose(choice)}
          options={[
            { value: 'talk', label: t('settings.joinTalking') },
            { value: 'listen', label: t('prejoin.listen') },
          ]}
        />
      }
    />
  )
}
