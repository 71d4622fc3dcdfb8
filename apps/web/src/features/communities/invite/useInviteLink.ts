import type { Invite } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { communityKeys } from '../../../core/communities/communities'
import { inviteUrl } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { useAttempt } from '../../../core/server/attempts'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { queryClient } from '../../../core/server/queryClient'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { createInvite, fetchInvites } from './api'
import { DEFAULT_INVITE_SETTINGS, daysLeft, type InviteSettings, reusableInvite } from './inviteRules'

interface CurrentInvite {
  invite: Invite
  settings: InviteSettings
  /** How many days an existing invite is still valid. */
  daysLeft: number | null
}

/** The link that the invite dialog offers. The first one is requested as soon as a channel is known. */
export function useInviteLink(communityId: Snowflake, channelId: Snowflake | null) {
  const [current, setCurrent] = useState<CurrentInvite | null>(null)
  const { isSending: isGenerating, error, submit } = useSubmission(useApiErrorText())
  const attempt = useAttempt()

  /** `fresh` creates a new link in any case. A failure leaves the present link as it is. */
  const obtain = (settings: InviteSettings, fresh: boolean) =>
    submit(async () => {
      if (!channelId) return
      const now = Date.now()
      const ownId = useGatewayStore.getState().me?.id
      const invites = await fetchInvites(communityId)
      const among = (list: readonly Invite[]) => reusableInvite(list, ownId, channelId, settings, now)
      const reused = fresh ? undefined : among(invites)
      if (reused?.paused) throw new ApiError(403, 'FORBIDDEN', '', { reason: 'INVITES_PAUSED' })
      if (reused) return setCurrent({ invite: reused, settings, daysLeft: daysLeft(reused, now) })
      const known = new Set(invites.map(({ code }) => code))
      const invite = await attempt(
        [channelId, settings],
        () => createInvite(channelId, settings),
        async () => among((await fetchInvites(communityId)).filter(({ code }) => !known.has(code))),
      )
      setCurrent({ invite, settings, daysLeft: null })
      void queryClient.invalidateQueries({ queryKey: communityKeys.invites(communityId) })
    })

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
    /** For the case that the first link could not be created. */
    retry: () => obtain(DEFAULT_INVITE_SETTINGS, false),
  }
}
