/*
 * Shows the rule executions that the feed store holds for one community. Rows come from that store
 * alone: the seed request writes its answer there, and the subscription renders the list again.
 * How a row names its user depends on whether the gateway store knows that user, and on whether a
 * chunk of members has arrived for this community since the list was mounted. Only a user who is
 * still unknown after such a chunk is looked up through the moderation API.
 */
import type { AutoModExecution } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon } from '@kelva/ui'
import { useEffect, useMemo, useRef, useState } from 'react'
import { onEvents } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { useMissingMembers } from '../../../core/people/useMissingMembers'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectDisplayName } from '../../../core/realtime/views'
import { RelativeTime } from '../../../shell/parts/dates'
import { SettingsBlock } from '../../../shell/settingsKit'
import { useModerationUser } from '../api'
import { useSafetyI18n } from '../safety/texts'
import { fetchAutoModExecutions } from './api'
import { FEED_LENGTH, useAutoModFeedStore } from './feedStore'
import { ACTION_ICONS, formatAutoModDuration } from './summaries'
import './rules.css'

/**
 * One shared array: a new `[]` at each render would count as a change of `entries` and defeat the
 * `useMemo` that depends on it.
 */
const NONE: readonly AutoModExecution[] = []

/** The latest actions of the rules, updated while the list is shown. */
export function AutoModFeed({ communityId }: { communityId: Snowflake }) {
  const { t } = useSafetyI18n()
  const entries = useAutoModFeedStore((state) => state.byCommunity[communityId]) ?? NONE
  const clear = useAutoModFeedStore((state) => state.clear)
  useFeedSeed(communityId)
  // The ids are memoized on `entries`, so the hook receives the same array until the feed itself
  // changes.
  useMissingMembers(
    communityId,
    useMemo(() => entries.map(({ userId }) => userId), [entries]),
  )
  const mayHaveLeft = useMembersAnswer(communityId)
  return (
    <SettingsBlock
      id="cs-sec-feed"
      title={t('feed.title')}
      description={t('feed.description')}
      actions={
        entries.length > 0 && (
          <Button size="sm" variant="ghost" onClick={() => clear(communityId)}>
            {t('feed.clear')}
          </Button>
        )
      }
    >
      {entries.length > 0 ? (
        <ul className="mod-feed" aria-label={t('feed.listLabel')}>
          {entries.map((entry) => (
            <AutoModFeedRow key={entry.id} entry={entry} mayHaveLeft={mayHaveLeft} />
          ))}
        </ul>
      ) : (
        <p className="qv-t-sm qv-c-3 mod-feed-empty">{t('feed.empty')}</p>
      )}
    </SettingsBlock>
  )
}

/** Whether the members have been asked for: who is still unknown then is no member any more. */
function useMembersAnswer(communityId: Snowflake): boolean {
  // Holds the id of the community and not a plain flag, so that after a switch from community 5 to
  // 6 the answer for 5 does not count for 6.
  const [answered, setAnswered] = useState<Snowflake | null>(null)
  useEffect(() => onEvents({ COMMUNITY_MEMBERS_CHUNK: (chunk) => setAnswered(chunk.communityId) }), [])
  return answered === communityId
}

/** Loads earlier actions: when the list is shown, and after events have been missed. */
function useFeedSeed(communityId: Snowflake): void {
  // Both callers of `seed` share this controller, so one of them can cancel the request of the
  // other.
  const running = useRef<AbortController | null>(null)
  const seed = () => {
    running.current?.abort()
    running.current = new AbortController()
    const { signal } = running.current
    // The look at `signal.aborted` covers an answer that was already on its way to this callback
    // when the abort came; without it, an outdated answer could still be written to the store.
    fetchAutoModExecutions(communityId, FEED_LENGTH, signal).then(
      ({ executions }) => signal.aborted || useAutoModFeedStore.getState().seed(communityId, executions),
      () => {}, // the feed is only a help, and new actions arrive in any case
    )
  }
  useAfterReady(seed)
  // biome-ignore lint/correctness/useExhaustiveDependencies: requested once for each community.
  useEffect(() => {
    seed()
    // The ref is read when the cleanup runs, so a request started by `useAfterReady` is aborted
    // too, not only the one from this effect.
    return () => running.current?.abort()
  }, [communityId])
}

function AutoModFeedRow({ entry, mayHaveLeft }: { entry: AutoModExecution; mayHaveLeft: boolean }) {
  const { t } = useSafetyI18n()
  const { communityId, userId, channelId, ruleName, action, matched, createdAt } = entry
  // `in` throws on undefined, hence the empty object for a community whose members are not in the
  // store.
  const isKnown = useGatewayStore((state) => userId in state.users || userId in (state.members[communityId] ?? {}))
  // A hook cannot be called conditionally, so null is passed for users who need no lookup.
  const { data: former } = useModerationUser(communityId, mayHaveLeft && !isKnown ? userId : null)
  const shownName = useGatewayStore((state) => selectDisplayName(state, communityId, userId))
  // While the lookup is running, or when it has failed, `former` is undefined and the row keeps
  // the name from the selector.
  const name = isKnown ? shownName : (former?.user.displayName ?? shownName)
  // A channel that is not in the store gives undefined, and the row then shows the text for an
  // unknown channel.
  const channel = useGatewayStore((state) => state.channels[channelId]?.name)
  const duration = formatAutoModDuration(t, action.durationSec ?? 0)
  return (
    <li className="mod-feed-row">
      <span className="mod-feed-icon" data-action={action.type}>
        <Icon name={ACTION_ICONS[action.type]} size={18} />
      </span>
      <div className="mod-feed-text">
        <span className="qv-t-sm">
          <strong>{t(`feed.action.${action.type}`, { duration })}</strong> · {t('feed.rule', { name: ruleName })}
        </span>
        <span className="qv-t-caption qv-c-3">
          {t('feed.where', { user: name, channel: channel ? `#${channel}` : t('feed.unknownChannel') })}
        </span>
        {matched && <span className="qv-t-caption qv-c-2 mod-feed-match">{t('feed.matched', { matched })}</span>}
      </div>
      <span className="qv-t-caption qv-c-3 mod-feed-time">
        <RelativeTime date={createdAt} />
      </span>
    </li>
  )
}
