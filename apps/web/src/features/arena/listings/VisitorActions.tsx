import type { ArenaListing } from '@kelva/contract/arena'
import { Button, Tooltip } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import type { MouseEvent } from 'react'
import { stillHere } from '../../../core/routes/stillHere'
import { updateCachedData } from '../../../core/server/cachedData'
import { arenaKeys, invalidateArenaListings, listingApi } from '../api'
import { useArenaText } from '../arenaText'
import { detectMicrophone } from '../detectMicrophone'
import { isLeadingTab, setAcceptedHere } from '../leadingTab'
import { useArenaAction } from '../refusals'
import type { ListingRowProps } from './ListingRow'

/** Asks to join, takes that back, says why it cannot be, or leads to the team. */
export function VisitorActions({ listing, onRoom }: Omit<ListingRowProps, 'game'>) {
  const { t } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const { id, sessionId } = listing
  const { request, refusal } = listing.mine
  // Also after a failure: the listing may be full or closed meanwhile, and its row has to show that.
  const after = () => invalidateArenaListings(queryClient)

  async function join(): Promise<ArenaListing> {
    const isHere = stillHere()
    // The event of an acceptance reaches every tab; this is the one that should follow it.
    setAcceptedHere(true)
    try {
      const joined = await listingApi.join(id, await detectMicrophone())
      updateCachedData<{ listings: ArenaListing[] }>(
        queryClient,
        { queryKey: arenaKeys.listingsAll },
        ({ listings }) => ({ listings: listings.map((one) => (one.id === id ? joined : one)) }),
      )
      const { sessionId: teamId, mine } = joined
      if (mine.request === 'ACCEPTED' && teamId && isHere() && (await isLeadingTab(teamId))) onRoom(teamId)
      return joined
    } finally {
      setAcceptedHere(false)
    }
  }

  function withdraw(click: MouseEvent) {
    // The second click of a double click on the button that was here before.
    if (click.detail < 2) void run(() => listingApi.withdraw(id), { after })
  }

  if (request === 'ACCEPTED' && sessionId) {
    return (
      <Button size="sm" icon="voice-channel" onClick={() => onRoom(sessionId)}>
        {t('listings.goRoom')}
      </Button>
    )
  }
  if (request === 'PENDING') {
    return (
      <Button size="sm" variant="ghost" disabled={isBusy} onClick={withdraw}>
        {t('listings.withdraw')}
      </Button>
    )
  }
  if (refusal) {
    const reason = t(`listings.refusal.${refusal}`)
    return (
      <Tooltip content={reason}>
        {/* Not truly disabled, which would keep the reason from keyboards and fingers. */}
        <Button size="sm" variant="secondary" aria-disabled aria-label={`${t('listings.join')} — ${reason}`}>
          {t('listings.join')}
        </Button>
      </Tooltip>
    )
  }
  return (
    <Button
      size="sm"
      variant="secondary"
      disabled={isBusy}
      onClick={() =>
        void run(join, {
          done: ({ mine }) => t(mine.request === 'ACCEPTED' ? 'listings.joined' : 'listings.requested'),
          after,
        })
      }
    >
      {t('listings.join')}
    </Button>
  )
}
