import type { ArenaSquads } from '@kelva/contract/arena'
import { AvatarStack, Button } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type MouseEvent, useMemo } from 'react'
import { useNow } from '../../../core/texts/format'
import { answerSquadInvite, arenaKeys } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaAction } from '../refusals'
import { useArenaPeople } from '../useArenaPeople'

const MAX_FACES = 4

/** Asks whether a team whose members liked each other should stay together. */
export function SquadInviteRow({ invite }: { invite: ArenaSquads['invites'][number] }) {
  const { t, inTime } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const now = useNow()
  const users = useMemo(() => invite.others.map(({ user }) => user), [invite.others])
  const people = useArenaPeople(users)

  const answer = (accept: boolean) => (click: MouseEvent) => {
    // The next invitation moves up to where the last one was answered; a double click must not answer both.
    if (click.detail > 1) return
    void run(() => answerSquadInvite(invite.id, accept), {
      done: (squads) => void queryClient.setQueryData(arenaKeys.squads, squads),
      // A request sent before the answer would bring the invitation back, and after a failure it may be gone.
      after: () => queryClient.invalidateQueries({ queryKey: arenaKeys.squads }),
    })
  }

  return (
    <li className="arena-squad">
      <AvatarStack people={people} size={28} max={MAX_FACES} />
      <div className="arena-squad-text">
        <div className="qv-t-label">{t('squads.invite', { team: invite.sessionName })}</div>
        <div className="qv-t-caption qv-c-3">
          {t('squads.inviteMeta', {
            game: invite.gameName,
            count: invite.others.filter(({ accepted }) => accepted).length,
            time: inTime(invite.expiresAt, now),
          })}
        </div>
      </div>
      <p className="qv-t-caption qv-c-2">{t('squads.inviteHelp')}</p>
      <div className="arena-squad-actions">
        <Button size="sm" variant="ghost" disabled={isBusy} onClick={answer(false)}>
          {t('squads.decline')}
        </Button>
        <Button size="sm" disabled={isBusy} onClick={answer(true)}>
          {t('squads.accept')}
        </Button>
      </div>
    </li>
  )
}
