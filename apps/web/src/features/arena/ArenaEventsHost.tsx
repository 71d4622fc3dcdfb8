import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useState } from 'react'
import { lazyComponent } from '../../core/frame/lazyCode'
import { useAfterReady } from '../../core/gateway/useReady'
import { usePlatformConfig } from '../../core/server/platformConfig'
import { arenaKeys, useArenaQueue } from './api'
import { useMissedMatch } from './match/useMissedMatch'
import { useProposalWatch } from './match/useProposalWatch'
import { useArenaEvents } from './useArenaEvents'

const MatchModal = lazyComponent(() => import('./match/MatchModal').then((module) => module.MatchModal), ['arena'])

/** Keeps the arena current on every page, and brings the user together with their team. */
export function ArenaEventsHost() {
  const isOffered = usePlatformConfig((config) => config.features.arena)
  return isOffered && <ActiveHost />
}

function ActiveHost() {
  const queryClient = useQueryClient()
  const { data: queue } = useArenaQueue(true)
  const readAgain = useCallback(() => void queryClient.invalidateQueries({ queryKey: arenaKeys.all }), [queryClient])
  useAfterReady(readAgain)
  // Nobody has followed the events until now: the first page was quicker, or the arena was switched off.
  useEffect(readAgain, [readAgain])
  useArenaEvents()
  useMissedMatch()

  const isSearching = Boolean(queue?.ticket)
  useEffect(() => {
    // The time to accept is short.
    if (isSearching) MatchModal.preload()
  }, [isSearching])

  const proposal = queue?.proposal?.status === 'PENDING' ? queue.proposal : null
  const isStuck = useProposalWatch(proposal)
  const [closedId, setClosedId] = useState<Snowflake | null>(null)
  if (!proposal || proposal.id === closedId) return null
  const close = () => setClosedId(proposal.id)
  return <MatchModal key={proposal.id} proposal={proposal} onGiveUp={isStuck ? close : undefined} />
}
