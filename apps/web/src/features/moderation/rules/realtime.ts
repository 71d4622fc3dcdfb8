import type { AutoModExecution, AutoModRule, RaidAlert, SafetySettings } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { subscribeDispatch } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { updateCachedData } from '../../../core/server/cachedData'
import { safetyKeys } from '../safety/api'
import { automodKeys, removeAutoModRule, upsertAutoModRule } from './api'
import { useAutoModFeedStore } from './feedStore'

/** Keeps a community's safety settings, rules and feed as the platform has them, for as long as the caller is shown. */
export function useSafetyGatewayEvents(communityId: Snowflake, onRaidAlert: (alert: RaidAlert) => void): void {
  const queryClient = useQueryClient()
  const tellRaid = useRef(onRaidAlert)
  useEffect(() => {
    tellRaid.current = onRaidAlert
  })

  useEffect(() => {
    const queryKey = safetyKeys.settings(communityId)
    return subscribeDispatch((event, data) => {
      if ((data as { communityId?: Snowflake } | null)?.communityId !== communityId) return
      switch (event) {
        case 'AUTOMOD_RULE_CREATE':
        case 'AUTOMOD_RULE_UPDATE':
          upsertAutoModRule(queryClient, data as AutoModRule)
          break
        case 'AUTOMOD_RULE_DELETE':
          removeAutoModRule(queryClient, communityId, (data as AutoModRule).id)
          break
        case 'AUTOMOD_ACTION_EXECUTION':
          useAutoModFeedStore.getState().push(data as AutoModExecution)
          break
        case 'SAFETY_UPDATE':
          updateCachedData<SafetySettings>(queryClient, { queryKey }, () => data as SafetySettings)
          break
        case 'RAID_ALERT': {
          const { joinsLastMinute, invitesPausedUntil } = data as RaidAlert
          updateCachedData<SafetySettings>(queryClient, { queryKey }, (settings) => ({
            ...settings,
            joinsLastMinute,
            invitesPausedUntil,
          }))
          tellRaid.current(data as RaidAlert)
          void queryClient.invalidateQueries({ queryKey })
        }
      }
    })
  }, [queryClient, communityId])

  // What happened between two sessions has reached nobody.
  useAfterReady(() => {
    void queryClient.invalidateQueries({ queryKey: automodKeys.rules(communityId) })
    void queryClient.invalidateQueries({ queryKey: safetyKeys.settings(communityId) })
  })
}
