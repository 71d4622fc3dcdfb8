import type { User } from '@kelva/contract/records'
import { type MenuEntry, PresenceDot, UserDock } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { takeMe } from '../core/account/takeMe'
import { CustomStatusDialog, VoiceConnectedPanel } from '../core/frame/shellModules'
import { usePerson } from '../core/people/usePerson'
import { useGatewayStore } from '../core/realtime/store'
import { hasPage } from '../core/routes/pages'
import { api } from '../core/server/api'
import { useVoiceSelfStore } from '../core/voice/self'
import { selectIsInVoice, useVoiceSessionStore } from '../core/voice/session'
import { OWN_STATUSES, type OwnStatus, setOwnStatus } from './ownStatus'
import { useOnHistoryMove } from './useOnHistoryMove'
import './shell.css'

/** The foot of every sidebar: who the user is, what others see of them, and their microphone. */
export function SidebarUserPanel() {
  const me = useSessionStore((session) => session.me)
  return me && <UserPanel me={me} />
}

function UserPanel({ me }: { me: User }) {
  const { t } = useTranslation('shell')
  const navigate = useNavigate()
  const { micOff, deafened, toggleMic, toggleDeafen } = useVoiceSelfStore()
  const hasPresence = useGatewayStore((state) => me.id in state.presences)
  const isInVoice = useVoiceSessionStore(selectIsInVoice)
  const [isEditing, setIsEditing] = useState(false)
  useOnHistoryMove(() => setIsEditing(false))
  const { status: chosen = 'online', customStatus } = me

  const seen = usePerson(me)
  // To others, and so in the user's own presence, an invisible user is offline.
  const person = { ...seen, status: chosen === 'invisible' || !hasPresence ? chosen : seen.status }

  const clearCustomStatus = async () => {
    try {
      await takeMe(() => api.patch<User>('/users/@me', { customStatus: null }))
    } catch {
      // The status stays in sight, so the user sees that nothing changed.
    }
  }
  const statusMark: Record<OwnStatus, ReactNode> = {
    online: <PresenceDot status="online" size={10} inline />,
    idle: <PresenceDot status="idle" size={10} inline />,
    dnd: t('status.dndHint'),
    invisible: t('status.invisibleHint'),
  }
  const statusMenu: MenuEntry[] = [
    ...OWN_STATUSES.map((status) => ({
      id: status,
      label: t(`status.${status}`),
      checked: status === chosen,
      meta: statusMark[status],
      onSelect: () => setOwnStatus(status),
    })),
    '-',
    {
      id: 'custom',
      icon: 'reaction',
      label: t(customStatus ? 'status.editCustom' : 'status.custom'),
      onSelect: () => setIsEditing(true),
    },
    customStatus && {
      id: 'clear',
      icon: 'close',
      label: t('status.clearCustom'),
      onSelect: () => void clearCustomStatus(),
    },
  ]

  return (
    <div className="shell-user">
      {isInVoice && <VoiceConnectedPanel />}
      <UserDock
        person={person}
        subtitle={[customStatus?.emoji, customStatus?.text].filter(Boolean).join(' ')}
        micOff={micOff}
        deafened={deafened}
        onToggleMic={toggleMic}
        onToggleDeafen={toggleDeafen}
        onOpenSettings={hasPage('/settings/account') ? () => navigate('/settings/account') : undefined}
        statusMenu={statusMenu}
      />
      <CustomStatusDialog open={isEditing} onOpenChange={setIsEditing} me={me} />
    </div>
  )
}
