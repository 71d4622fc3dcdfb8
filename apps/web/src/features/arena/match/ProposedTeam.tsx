import type { ProposalMember } from '@kelva/contract/arena'
import { Avatar, Chip, joinClassNames } from '@kelva/ui'
import type { CSSProperties } from 'react'
import { toBasicPersonView } from '../../../core/realtime/views'
import { useArenaText } from '../arenaText'

/** The people of a found team, the user among them. */
export function ProposedTeam({ members }: { members: readonly ProposalMember[] }) {
  return (
    <ul className="arena-match-team">
      {members.map((member, index) => (
        <TeamCard key={member.user.id} member={member} index={index} />
      ))}
    </ul>
  )
}

function TeamCard({ member, index }: { member: ProposalMember; index: number }) {
  const { t } = useArenaText()
  const { user, me, rankName, roleName, trustScore } = member
  const name = user.displayName
  return (
    <li className={joinClassNames('arena-match-card', me && 'is-me')} style={{ '--index': index } as CSSProperties}>
      <Avatar person={toBasicPersonView(user)} size={56} decorative />
      <strong className="arena-match-name">{me ? t('match.you', { name }) : name}</strong>
      <span>{rankName ?? t('match.noRank')}</span>
      {roleName && <Chip tag>{roleName}</Chip>}
      <span className="arena-match-trust">
        {trustScore === null ? t('trust.new') : t('match.trust', { score: trustScore })}
      </span>
    </li>
  )
}
