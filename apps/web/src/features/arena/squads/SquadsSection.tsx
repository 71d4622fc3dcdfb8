import { useId } from 'react'
import { useArenaSquads } from '../api'
import { useArenaText } from '../arenaText'
import { SquadInviteRow } from './SquadInviteRow'
import { SquadRow } from './SquadRow'
import './squads.css'

/** The groups that good teams have become, after those that they may still become. */
export function SquadsSection() {
  const { t } = useArenaText()
  const titleId = useId()
  const { data } = useArenaSquads()
  if (!data || data.invites.length + data.squads.length === 0) return null
  return (
    <section className="qv-card arena-squads" aria-labelledby={titleId}>
      <h2 id={titleId} className="qv-t-h3">
        {t('squads.title')}
      </h2>
      <ul className="arena-squad-list">
        {data.invites.map((invite) => (
          <SquadInviteRow key={invite.id} invite={invite} />
        ))}
        {data.squads.map((squad) => (
          <SquadRow key={squad.id} squad={squad} />
        ))}
      </ul>
    </section>
  )
}
