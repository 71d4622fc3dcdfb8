import { useCoarsePointer, useToast } from '@kelva/ui'
import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { pushToTalkKeys } from '../../../core/frame/keybinds'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { useVoiceSessionStore } from '../../../core/voice/session'

const SHOWN_MS = 30_000

/** The connection for which the notice was shown. The host may unmount meanwhile. */
let toldFor: string | null = null

/** In a room where people talk by key only, says why nobody hears the open microphone of a user without one. */
export function useMissingKeyNotice(): void {
  const { t } = useI18nNamespace('voice')
  const { toast, dismiss } = useToast()
  const navigate = useNavigate()
  const isTouch = useCoarsePointer()
  const isMicOff = useVoiceSelfStore(({ micOff, deafened }) => micOff || deafened)
  const hasKey = useGatewayStore(({ settings }) => pushToTalkKeys(settings) !== null)
  const connectionId = useVoiceSessionStore(({ status, grants, connectionId }) =>
    status === 'connected' && grants?.canSpeak && !grants.voiceActivity ? connectionId : null,
  )
  const unheardIn = isTouch || isMicOff || hasKey ? null : connectionId

  // biome-ignore lint/correctness/useExhaustiveDependencies: the router's function changes with every page.
  useEffect(() => {
    if (!unheardIn || unheardIn === toldFor) return
    toldFor = unheardIn
    const key = toast({
      id: 'voice-no-key',
      tone: 'warning',
      icon: 'mic-off',
      title: t('settings.forcedPtt'),
      sub: t('settings.pttNoKey'),
      duration: SHOWN_MS,
      action: { label: t('notice.openSettings'), onClick: () => void navigate('/settings/voice') },
    })
    return () => dismiss(key)
  }, [unheardIn, toast, dismiss])
}
