/** Updates moderation data by gateway events, directly in the cache wherever possible. */

import type { GatewayEvents } from '@kelva/contract/gatewayEvents'
import {
  CASE_COUNT_KEYS,
  type ModerationCase,
  type ModerationUserRecord,
  RECORD_CASES_MAX,
  type ReportContext,
  type ReportWithUsers,
} from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import type { QueryClient, QueryKey } from '@tanstack/react-query'
import { onAccountChange } from '../../core/account/accountReset'
import { onEvents } from '../../core/gateway/gateway'
import { updateCachedData } from '../../core/server/cachedData'
import { queryClient } from '../../core/server/queryClient'
import { filtersOfKey, moderationKeys } from './keys'
import { mergeReportIntoList, type ReportList, splitReportUsers } from './reportFilters'

/** A ban causes several events, a raid many reports: one refetch serves all of them. */
const USER_QUIET_MS = 400
const SUMMARY_QUIET_MS = 1000

// ── Reports ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Puts a new or changed report into every cached list and page that shows it, and removes it from the others. */
export function applyReportUpdate(cache: QueryClient, payload: ReportWithUsers): void {
  const { report } = splitReportUsers(payload)
  const { communityId } = report
  if (communityId) {
    mergeIntoLists(cache, moderationKeys.reportsAll(communityId), payload)
    const queryKey = moderationKeys.context(communityId, report.id)
    updateCachedData<ReportContext>(cache, { queryKey, exact: true }, (context) => ({ ...context, report }))
  }
  mergeIntoLists(cache, moderationKeys.staffReportsAll, payload)
  const queryKey = moderationKeys.staffReport(report.id)
  updateCachedData<ReportWithUsers>(cache, { queryKey, exact: true }, ({ users }) => ({
    ...payload,
    users: { ...users, ...payload.users },
  }))
}

function mergeIntoLists(cache: QueryClient, listsKey: QueryKey, payload: ReportWithUsers): void {
  for (const { queryKey } of cache.getQueryCache().findAll({ queryKey: listsKey })) {
    // The platform's own queue contains no reports of communities.
    const isPlatformList = queryKey[1] === 'staff' && queryKey[3] === 'platform'
    if (isPlatformList && payload.communityId) continue
    const filters = filtersOfKey(queryKey)
    updateCachedData<ReportList>(cache, { queryKey, exact: true }, (list) =>
      mergeReportIntoList(list, payload, filters),
    )
  }
}

// ── Cases ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Adds a case to the person's record; its effects on the person are read after a pause in the events. */
export function applyModerationCase(cache: QueryClient, recorded: ModerationCase): void {
  const { communityId, targetUserId } = recorded
  const queryKey = moderationKeys.user(communityId, targetUserId)
  updateCachedData<ModerationUserRecord>(cache, { queryKey, exact: true }, (record) =>
    applyCaseToUserRecord(record, recorded),
  )
  refreshUserSoon(cache, communityId, targetUserId)
  refreshSummarySoon(cache, communityId)
}

export function applyCaseToUserRecord(record: ModerationUserRecord, recorded: ModerationCase): ModerationUserRecord {
  if (record.user.id !== recorded.targetUserId || record.cases.some(({ id }) => id === recorded.id)) return record
  const key = CASE_COUNT_KEYS[recorded.type]
  return {
    ...record,
    cases: [recorded, ...record.cases].slice(0, RECORD_CASES_MAX),
    counts: key ? { ...record.counts, [key]: record.counts[key] + 1 } : record.counts,
  }
}

// ── Refetches after a pause ─────────────────────────────────────────────────────────────────────────────────────────

const timers = new Map<string, ReturnType<typeof setTimeout>>()

onAccountChange(() => {
  for (const timer of timers.values()) clearTimeout(timer)
  timers.clear()
})

function refreshWhenQuiet(cache: QueryClient, queryKey: QueryKey, quietMs: number): void {
  if (!cache.getQueryState(queryKey)) return
  const name = JSON.stringify(queryKey)
  clearTimeout(timers.get(name))
  const refresh = () => {
    timers.delete(name)
    void cache.invalidateQueries({ queryKey, exact: true })
  }
  timers.set(name, setTimeout(refresh, quietMs))
}

const refreshUserSoon = (cache: QueryClient, communityId: Snowflake, userId: Snowflake) =>
  refreshWhenQuiet(cache, moderationKeys.user(communityId, userId), USER_QUIET_MS)

const refreshSummarySoon = (cache: QueryClient, communityId: Snowflake) =>
  refreshWhenQuiet(cache, moderationKeys.summary(communityId), SUMMARY_QUIET_MS)

// ── The gateway ─────────────────────────────────────────────────────────────────────────────────────────────────────

function onReport(report: ReportWithUsers): void {
  applyReportUpdate(queryClient, report)
  if (report.communityId) refreshSummarySoon(queryClient, report.communityId)
}

const onMember = ({ communityId, user }: GatewayEvents['COMMUNITY_MEMBER_REMOVE']) =>
  refreshUserSoon(queryClient, communityId, user.id)

const onSafety = ({ communityId }: { communityId: Snowflake }) => refreshSummarySoon(queryClient, communityId)

// Registered before the first list is read, so that no event is missed while a list is shown.
onEvents({
  // No event reports what happened between two sessions.
  READY: () => void queryClient.invalidateQueries({ queryKey: moderationKeys.all }),
  REPORT_CREATE: onReport,
  REPORT_UPDATE: onReport,
  MODERATION_CASE_CREATE: (recorded) => applyModerationCase(queryClient, recorded),
  COMMUNITY_MEMBER_UPDATE: onMember,
  COMMUNITY_MEMBER_REMOVE: onMember,
  COMMUNITY_BAN_ADD: onMember,
  COMMUNITY_BAN_REMOVE: onMember,
  SAFETY_UPDATE: onSafety,
  AUTOMOD_ACTION_EXECUTION: onSafety,
  MESSAGE_DELETE: ({ id }) => refreshContexts(queryClient, [id]),
  MESSAGE_DELETE_BULK: ({ ids }) => refreshContexts(queryClient, ids),
})

/** Contexts that show one of these messages are read again, each once: only the server knows who deleted what. */
function refreshContexts(cache: QueryClient, deletedIds: readonly Snowflake[]): void {
  const contexts = cache
    .getQueryCache()
    .findAll({ queryKey: moderationKeys.all, predicate: ({ queryKey }) => queryKey[2] === 'context' })
  for (const { queryKey, state, promise } of contexts) {
    const look = () => {
      const context = cache.getQueryData<ReportContext>(queryKey)
      if (context?.messages.some(({ id, deleted }) => !deleted && deletedIds.includes(id))) {
        void cache.invalidateQueries({ queryKey, exact: true })
      }
    }
    // The answer to a running request may be older than the deletion.
    if (state.fetchStatus === 'fetching') promise?.then(look, look)
    else look()
  }
}
