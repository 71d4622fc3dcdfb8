import { useToast } from '@kelva/ui'
import { useEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { subscribeVoiceNotices } from '../../../core/voice/notices'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { noticeToast } from './noticeToast'

/** Errors stay until they are closed; these say nothing true any more once voice works. */
const OVER_ONCE_CONNECTED = ['voice-unreachable', 'voice-join', 'voice-connect']

/** Shows what the voice engine reports. */
export function useVoiceNotices(): void {
  const { t } = useI18nNamespace('voice')
  const { toast, dismiss } = useToast()
  const navigate = useNavigate()
  const errorText = useApiErrorText()
  const context = { t, errorText, openVoiceSettings: () => void navigate('/settings/voice') }
  const latest = useRef(context)
  useEffect(() => {
    latest.current = context
  })
  useEffect(
    () =>
      subscribeVoiceNotices((notice) => {
        const options = noticeToast(notice, latest.current)
        if (options) toast(options)
      }),
    [toast],
  )

  const isConnected = useVoiceSessionStore(({ status }) => status === 'connected')
  useEffect(() => {
    if (isConnected) for (const id of OVER_ONCE_CONNECTED) dismiss(id)
  }, [isConnected, dismiss])
}
