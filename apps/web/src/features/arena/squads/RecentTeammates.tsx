import type { RecentTeammate } from '@kelva/contract/arena'
import { Avatar, IconButton } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useQueryClient } from '@tanstack/react-query'
import { useId, useMemo, useState } from 'react'
import { useNow } from '../../../core/texts/format'
import { arenaKeys, partyApi, useRecentTeammates } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaAction } from '../refusals'
import { useArenaPeople } from '../useArenaPeople'
import './squads.css'

const SHOWN = 5

/** The user's latest teammates, to be invited again. */
export function RecentTeammates() {
  const { t } = useArenaText()
  const titleId = useId()
  const { data } = useRecentTeammates()
  const mates = useMemo(() => data?.teammates.slice(0, SHOWN) ?? [], [data])
  const people = useArenaPeople(useMemo(() => mates.map(({ user }) => user), [mates]))
  if (mates.length === 0) return null
  return (
    <section className="arena-mates" aria-labelledby={titleId}>
      <hr className="qv-hr" />
      <h2 id={titleId} className="qv-t-h3">
        {t('recent.title')}
      </h2>
      <ul>
        {mates.map((mate, index) => (
          <RecentTeammateRow key={mate.user.id} mate={mate} person={people[index]!} />
        ))}
      </ul>
    </section>
  )
}

function RecentTeammateRow({ mate, person }: { mate: RecentTeammate; person: PersonView }) {
  const { t, ago } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const [isInvited, setIsInvited] = useState(false)
  const now = useNow()

  const invite = () =>
    run(() => partyApi.invite(mate.gameId, mate.user.id), {
      done() {
        void queryClient.invalidateQueries({ queryKey: arenaKeys.queue })
        setIsInvited(true)
        return t('recent.sent', { name: person.name })
      },
    })

  return (
    <li className="arena-mate">
      <Avatar person={person} size={36} status={person.status} decorative />
      <div className="arena-squad-text">
        <div className="qv-t-label qv-truncate">{person.name}</div>
        <div className="qv-t-caption qv-c-3">
          {t('recent.meta', { time: ago(mate.playedAt, now), count: mate.matches })}
        </div>
      </div>
      {isInvited ? (
        <IconButton icon="check" label={t('recent.invited')} disabled />
      ) : (
        <IconButton
          icon="invite"
          label={t('recent.invite', { name: person.name })}
          disabled={isBusy}
          onClick={() => void invite()}
        />
      )}
    </li>
  )
}
