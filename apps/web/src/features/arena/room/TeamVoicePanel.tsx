import type { ArenaSession } from '@kelva/contract/arena'
import { Button, VoiceTile } from '@kelva/ui'
import { useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useVoiceParticipants } from '../../../core/voice/people'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { CallControls, RoomGrid } from '../../voice'
import { useArenaText } from '../arenaText'
import { memberOf } from './members'
import { useTeamPeople } from './useTeamPeople'
import type { TeamVoice } from './useTeamVoice'

interface TeamVoicePanelProps {
  session: ArenaSession
  voice: TeamVoice
}

/** Who of the team is in the voice room, who is not, and the button to join. */
export function TeamVoicePanel({ session, voice }: TeamVoicePanelProps) {
  const { t } = useArenaText()
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const states = useVoiceParticipants(session.channelId)
  const { people, labels } = useTeamPeople(session)
  const away = useMemo(() => {
    const present = new Set(states.map(({ userId }) => userId))
    return session.members.filter(({ user }) => !present.has(user.id))
  }, [session.members, states])
  return (
    <section className="arena-voice" aria-label={t('session.members')}>
      {states.length > 0 && (
        <div className="arena-voice-room">
          <RoomGrid communityId={null} states={states} people={people} labels={labels} meId={meId} fitHeight />
        </div>
      )}
      {away.length > 0 && (
        <div className="arena-voice-away">
          <h2 className="qv-t-label qv-c-2">{t('session.away')}</h2>
          <div>
            {away.map(({ user: { id } }) => (
              <VoiceTile key={id} person={people[id]!} label={labels[id]} size="sm" />
            ))}
          </div>
        </div>
      )}
      <Dock session={session} voice={voice} />
    </section>
  )
}

function Dock({ session, voice: { isJoining, join } }: TeamVoicePanelProps) {
  const { t } = useArenaText()
  const { channelId, status } = session
  const isIn = useVoiceSessionStore((voice) => voice.channelId === channelId && voice.status !== 'idle')
  const member = useGatewayStore((state) => memberOf(session, state.me?.id ?? null))
  const mayJoin = status !== 'CLOSED' && member !== undefined && !member.left
  if (!isIn && !mayJoin) return null
  return (
    <div className="arena-voice-dock">
      {isIn ? (
        <CallControls />
      ) : (
        <Button variant="success" icon="phone" loading={isJoining} onClick={join}>
          {t('session.joinVoice')}
        </Button>
      )}
    </div>
  )
}
