import type { ArenaGame, ArenaParty } from '@kelva/contract/arena'
import { AvatarStack, Button } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useArenaText } from '../arenaText'
import { useArenaPeople } from '../useArenaPeople'
import { PartyDialog } from './PartyDialog'

const SHOWN_PEOPLE = 6

interface PartyRowProps {
  game: ArenaGame
  /** The user's party for this game. */
  party: ArenaParty | null
  canInvite: boolean
}

/** The people who queue together with the user. */
export function PartyRow({ game, party, canInvite }: PartyRowProps) {
  const { t } = useArenaText()
  const [isInviting, setIsInviting] = useState(false)
  return (
    <div className="arena-party">
      <span className="qv-t-label">{t('party.title')}</span>
      {party ? <PartyAvatars party={party} /> : <span className="arena-party-none">{t('party.none')}</span>}
      {canInvite && (
        <Button size="sm" variant="ghost" icon="invite" onClick={() => setIsInviting(true)}>
          {t('party.invite')}
        </Button>
      )}
      {isInviting && <PartyDialog game={game} onClose={() => setIsInviting(false)} />}
    </div>
  )
}

/** The leader and the people who have joined. */
function PartyAvatars({ party }: { party: ArenaParty }) {
  const users = useMemo(
    () => [party.leader, ...party.members.filter(({ accepted }) => accepted).map(({ user }) => user)],
    [party],
  )
  return <AvatarStack people={useArenaPeople(users)} size={24} max={SHOWN_PEOPLE} />
}
