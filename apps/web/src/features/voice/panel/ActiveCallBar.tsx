/*
 * Renders one button that leads back to the current voice room or call from any other page. The
 * voice session store supplies the status and ids, the gateway store the name and the router the
 * present path. The bar disappears while nothing is running, without a target, or once the path is
 * already at that target.
 */
import { Icon, joinClassNames } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useShallow } from 'zustand/react/shallow'
import { useGatewayStore } from '../../../core/realtime/store'
import { callTargetName, isAtCallTarget, useCallTarget } from '../../../core/voice/callTarget'
import { useVoiceSessionStore } from '../../../core/voice/session'
import './panel.css'

/** The link back to the call where there is no room for the sidebar. */
export function ActiveCallBar() {
  const { t } = useTranslation('voice')
  const navigate = useNavigate()
  const { pathname } = useLocation()
  // The selector builds a new object each time; the shallow comparison keeps other changes of the
  // session from rendering the bar again.
  const session = useVoiceSessionStore(
    useShallow(({ status, channelId, communityId, isCall }) => ({ status, channelId, communityId, isCall })),
  )
  const { status, channelId, isCall } = session
  const name = useGatewayStore((state) => callTargetName(state, channelId))
  const target = useCallTarget(session)
  if (status === 'idle' || !target || isAtCallTarget(pathname, target)) return null

  const room = name || t('call.title')
  const isConnected = status === 'connected'
  // A connected call reads `callbar.inCall`, a connected room `callbar.inRoom`. Another status
  // supplies its own key, such as `callbar.reconnecting`.
  const state = t(isConnected ? (isCall ? 'callbar.inCall' : 'callbar.inRoom') : `callbar.${status}`)
  return (
    <button
      type="button"
      className={joinClassNames('voice-bar', !isConnected && 'is-pending')}
      aria-label={t('callbar.label', { room, state })}
      onClick={() => void navigate(target)}
    >
      <span className="voice-bar-dot" />
      <Icon name={isCall ? 'phone' : 'speaker'} size={16} />
      <span className="voice-bar-room qv-truncate">{room}</span>
      <span className="voice-bar-state">{state}</span>
      <span className="voice-bar-back">
        {t('callbar.back')}
        <Icon name="chevron-right" size={16} />
      </span>
    </button>
  )
}
