import type { ArenaQueueState } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { type ToastOptions, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import { onEvents, onNews } from '../../core/gateway/gateway'
import { ensureNamespaces } from '../../core/texts/i18n'
import { arenaKeys, isAskingToJoin, readCatalog } from './api'
import { useArenaText } from './arenaText'
import { isLeadingTab, setAcceptedHere } from './leadingTab'
import { useLeadToTeam } from './match/useLeadToTeam'
import { cacheHandlers } from './realtime'
import { formatMatchDuration } from './rules'
import { useEnterTeamRoom } from './useEnterTeamRoom'

/** Follows the arena's events: in the cached records, with notices, and into the room of a team that is ready. */
export function useArenaEvents(): void {
  const queryClient = useQueryClient()
  const navigate = useNavigate()
  const enterRoom = useEnterTeamRoom()
  const leadToTeam = useLeadToTeam()
  const { t } = useArenaText()
  const { toast } = useToast()
  /** Listings whose team the user has been led to. */
  const entered = useRef(new Set<Snowflake>())

  useEffect(() => {
    const notify = (notice: () => ToastOptions) => void ensureNamespaces(['arena']).then(() => toast(notice()))

    async function offerRoom(sessionId: Snowflake) {
      if (!(await isLeadingTab(sessionId))) return
      if (window.location.pathname === '/arena') return enterRoom(sessionId)
      notify(() => ({
        tone: 'success',
        icon: 'gamepad',
        title: t('toast.accepted'),
        sub: t('toast.acceptedSub'),
        action: { label: t('toast.goRoom'), onClick: () => enterRoom(sessionId) },
      }))
    }

    /** Whoever has refused too often has to wait before they search again. */
    async function tellEndOfSearch() {
      await queryClient.refetchQueries({ queryKey: arenaKeys.queue }, { cancelRefetch: false })
      const { cooldownUntil } = queryClient.getQueryData<ArenaQueueState>(arenaKeys.queue) ?? {}
      const wait = Date.parse(cooldownUntil ?? '') - Date.now()
      notify(() => ({
        tone: 'warning',
        icon: 'info',
        title: wait > 0 ? t('queue.cooldown', { time: formatMatchDuration(wait) }) : t('match.cancelled'),
      }))
    }

    /** The user may be accepted while the connection is lost. */
    async function findAcceptance() {
      if (!isAskingToJoin(queryClient)) return
      const { activeSessionId } = await readCatalog()
      if (activeSessionId) await offerRoom(activeSessionId)
    }

    const endings = [
      // The cached records are updated first, so that pages opened by the reactions are current.
      onEvents(cacheHandlers(queryClient)),
      onEvents({ READY: () => void findAcceptance().catch(() => {}) }),
      onNews({
        ARENA_MATCH_CONFIRMED: ({ sessionId }) => void leadToTeam(sessionId),
        ARENA_MATCH_CANCELLED: ({ requeued }) => {
          setAcceptedHere(false)
          if (requeued) notify(() => ({ icon: 'info', title: t('match.requeued') }))
          else void tellEndOfSearch()
        },
        ARENA_RATING_PENDING: ({ sessionId }) => {
          // The room has its own link to the ratings.
          if (window.location.pathname.startsWith('/arena/team/')) return
          const rate = () => void navigate(`/arena?rate=${sessionId}`)
          notify(() => ({
            icon: 'gamepad',
            title: t('rating.toast'),
            action: { label: t('rating.rate'), onClick: rate },
          }))
        },
        ARENA_LISTING_UPDATE: ({ listingId, request, sessionId }) => {
          // Somebody who has left the team may join it again.
          if (!sessionId) entered.current.delete(listingId)
          if (request !== 'ACCEPTED' || !sessionId || entered.current.has(listingId)) return
          entered.current.add(listingId)
          void offerRoom(sessionId)
        },
      }),
    ]
    return () => {
      for (const end of endings) end()
    }
  }, [queryClient, navigate, enterRoom, leadToTeam, t, toast])
}
