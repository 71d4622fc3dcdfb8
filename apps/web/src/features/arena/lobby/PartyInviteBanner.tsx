import type { ArenaPartyInvite } from '@kelva/contract/arena'
import { Banner, Button } from '@kelva/ui'
import { useArenaText } from '../arenaText'
import { useQueueActions } from './useQueueActions'

/** Somebody asks the user to look for a team together. */
export function PartyInviteBanner({ invite, gameName }: { invite: ArenaPartyInvite; gameName: string }) {
  const { t } = useArenaText()
  const { answerInvite } = useQueueActions()
  return (
    <Banner
      tone="accent"
      icon="members"
      action={
        <>
          <Button size="sm" variant="ghost" onClick={() => answerInvite(invite.id, false)}>
            {t('party.decline')}
          </Button>
          <Button size="sm" onClick={() => answerInvite(invite.id, true)}>
            {t('party.accept')}
          </Button>
        </>
      }
    >
      {t('party.invited', { name: invite.leader.displayName, game: gameName })}
    </Banner>
  )
}
