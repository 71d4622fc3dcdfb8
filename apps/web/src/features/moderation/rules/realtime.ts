import type { AutoModRule, RaidAlert, SafetySettings } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { onEvents } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { updateCachedData } from '../../../core/server/cachedData'
import { safetyKeys } from '../safety/api'
import { automodKeys, removeAutoModRule, upsertAutoModRule } from './api'
import { useAutoModFeedStore } from './feedStore'

/** Updates a community's safety settings, rules and feed by gateway events, while the caller is shown. */
export function useSafetyGatewayEvents(communityId: Snowflake, onRaidAlert: (alert: RaidAlert) => void): void {
  const queryClient = useQueryClient()
  const tellRaid = useRef(onRaidAlert)
  useEffect(() => {
    tellRaid.current = onRaidAlert
  })

  useEffect(() => {
    const queryKey = safetyKeys.settings(communityId)
    const here =
      <Data extends { communityId: Snowflake }>(take: (data: Data) => void) =>
      (data: Data) => {
        if (data.communityId === communityId) take(data)
      }
    const keepRule = here<AutoModRule>((rule) => upsertAutoModRule(queryClient, rule))
    return onEvents({
      AUTOMOD_RULE_CREATE: keepRule,
      AUTOMOD_RULE_UPDATE: keepRule,
      AUTOMOD_RULE_DELETE: here(({ id }) => removeAutoModRule(queryClient, communityId, id)),
      AUTOMOD_ACTION_EXECUTION: here((execution) => useAutoModFeedStore.getState().push(execution)),
      SAFETY_UPDATE: here((settings) => {
        updateCachedData<SafetySettings>(queryClient, { queryKey }, () => settings)
      }),
      RAID_ALERT: here((alert) => {
        const { joinsLastMinute, invitesPausedUntil } = alert
        updateCachedData<SafetySettings>(queryClient, { queryKey }, (settings) => ({
          ...settings,
          joinsLastMinute,
          invitesPausedUntil,
        }))
        tellRaid.current(alert)
        void queryClient.invalidateQueries({ queryKey })
      }),
    })
  }, [queryClient, communityId])

  // No event reports what happened between two sessions.
  useAfterReady(() => {
    void queryClient.invalidateQueries({ queryKey: automodKeys.rules(communityId) })
    void queryClient.invalidateQueries({ queryKey: safetyKeys.settings(communityId) })
  })
}
