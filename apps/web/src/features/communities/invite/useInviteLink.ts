import type { Invite } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { communityKeys } from '../../../core/communities/communities'
import { inviteUrl } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { queryClient } from '../../../core/server/queryClient'
import { createInvite, fetchInvites } from './api'
import { DEFAULT_INVITE_SETTINGS, daysLeft, type InviteSettings, reusableInvite } from './inviteRules'

interface CurrentInvite {
  invite: Invite
  settings: InviteSettings
  /** Of an invite that was there before: how much is left of its time. */
  daysLeft: number | null
}

/** The link that the invite dialog offers. The first one is asked for as soon as a channel is known. */
export function useInviteLink(communityId: Snowflake, channelId: Snowflake | null) {
  const [current, setCurrent] = useState<CurrentInvite | null>(null)
  const [isGenerating, setIsGenerating] = useState(false)
  const [error, setError] = useState<unknown>(null)

  /** A `fresh` link is a new one, whatever there is. A failure leaves the present link as it is. */
  async function obtain(settings: InviteSettings, fresh: boolean) {
    if (!channelId) return
    setIsGenerating(true)
    setError(null)
    try {
      const now = Date.now()
      const ownId = useGatewayStore.getState().me?.id
      const reused = fresh
        ? undefined
        : reusableInvite(await fetchInvites(communityId), ownId, channelId, settings, now)
      if (reused) setCurrent({ invite: reused, settings, daysLeft: daysLeft(reused, now) })
      else {
        setCurrent({ invite: await createInvite(channelId, settings), settings, daysLeft: null })
        void queryClient.invalidateQueries({ queryKey: communityKeys.invites(communityId) })
      }
    } catch (reason) {
      setError(reason)
    } finally {
      setIsGenerating(false)
    }
  }

  const hasStarted = useRef(false)
  const latestObtain = useRef(obtain)
  latestObtain.current = obtain
  useEffect(() => {
    if (!channelId || hasStarted.current) return
    hasStarted.current = true
    void latestObtain.current(DEFAULT_INVITE_SETTINGS, false)
  }, [channelId])

  return {
    current,
    link: current && inviteUrl(current.invite.code),
    isGenerating,
    error,
    generate: (settings: InviteSettings) => obtain(settings, true),
  }
}
