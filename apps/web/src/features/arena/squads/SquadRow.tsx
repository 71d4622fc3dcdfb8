import type { ArenaSquads } from '@kelva/contract/arena'
import { AvatarStack, Button } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { recordRow } from '../../../shell/parts/recordRow'
import { arenaKeys, partyApi } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaAction } from '../refusals'
import { useArenaPeople } from '../useArenaPeople'

const MAX_FACES = 5
/** A party needs somebody to invite. */
const MIN_PARTY = 2

/** One of the user's groups: its chat, and the next game with it. */
export const SquadRow = recordRow(function SquadRow({ squad }: { squad: ArenaSquads['squads'][number] }) {
  const { t } = useArenaText()
  const navigate = useNavigate()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const people = useArenaPeople(squad.members)

  const makeParty = () =>
    run(() => partyApi.fromSquad(squad.id, squad.gameId), {
      done() {
        void queryClient.invalidateQueries({ queryKey: arenaKeys.queue })
        return t('squads.partySent')
      },
    })

  return (
    <li className="arena-squad">
      <AvatarStack people={people} size={28} max={MAX_FACES} />
      <div className="arena-squad-text">
        <div className="qv-t-label qv-truncate" title={squad.name}>
          {squad.name}
        </div>
        <div className="qv-t-caption qv-c-3">
          {t('squads.meta', { game: squad.gameName, count: squad.members.length })}
        </div>
      </div>
      <div className="arena-squad-actions">
        <Button size="sm" variant="secondary" icon="chat" onClick={() => void navigate(`/messages/${squad.channelId}`)}>
          {t('squads.chat')}
        </Button>
        <Button
          size="sm"
          icon="members"
          disabled={isBusy || squad.members.length < MIN_PARTY}
          onClick={() => void makeParty()}
        >
          {t('squads.party')}
        </Button>
      </div>
    </li>
  )
}, 'li')
