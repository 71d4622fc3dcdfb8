import type { Snowflake } from '@kelva/contract/records'
import { IconButton, type IconName, Tooltip } from '@kelva/ui'
import { startCall } from '../../../core/people/calls'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useIsInCall } from './useIsInCall'

interface DmCallButtonsProps {
  channelId: Snowflake
  /** The other person is blocked, or accepts no messages. */
  disabled: boolean
}

/** Calls a conversation, or joins its running call. */
export function DmCallButtons({ channelId, disabled }: DmCallButtonsProps) {
  const { t } = useI18nNamespace('voice')
  const isRunning = useGatewayStore((state) => channelId in state.calls)
  // The call's panel has its own buttons.
  if (useIsInCall(channelId)) return null
  const button = (icon: IconName, label: string, video: boolean) =>
    disabled ? (
      <Tooltip content={t('call.cannotCall')}>
        <IconButton
          icon={icon}
          label={`${label} — ${t('call.cannotCall')}`}
          nativeTitle={false}
          aria-disabled
          className="dm-soon"
        />
      </Tooltip>
    ) : (
      <IconButton icon={icon} label={label} onClick={() => void startCall(channelId, { video })} />
    )
  return (
    <>
      {button('phone', t(isRunning ? 'call.join' : 'call.startVoice'), false)}
      {button('camera', t('call.startVideo'), true)}
    </>
  )
}
