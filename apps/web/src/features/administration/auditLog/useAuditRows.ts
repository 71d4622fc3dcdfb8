import type { AuditLogEntry, AuditLogPage } from '@kelva/contract/communities'
import type { Snowflake, User } from '@kelva/contract/records'
import { useMemo, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { maskInviteLink, useStreamerMode } from '../../../core/account/streamerMode'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { compareNames } from '../../../core/texts/compareNames'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { type AuditTarget, auditTarget } from './auditEntries'

export interface AuditRow {
  entry: AuditLogEntry
  /** None for the platform itself, and where nobody knows the person any more. */
  actor: User | undefined
  actorName: string
  /** The target of the entry, with its present name. */
  target: string
}

/** The present name, which the store has while the thing exists. */
function currentName({ roles, channels, communities }: GatewayState, { kind, id }: AuditTarget): string | undefined {
  if (!id) return
  if (kind === 'role') return roles[id]?.name
  if (kind === 'channel') return channels[id]?.name ?? undefined
  if (kind === 'community') return communities[id]?.name
}

/** The loaded entries with everybody and everything named. */
export function useAuditRows(pages: readonly AuditLogPage[]): AuditRow[] {
  const { t } = useCommunitySettingsI18n()
  const isStreaming = useStreamerMode()
  const entries = useMemo(() => pages.flatMap((page) => page.entries), [pages])
  const targets = useMemo(() => entries.map(auditTarget), [entries])
  const named = useMemo(() => new Map(pages.flatMap((page) => page.users.map((user) => [user.id, user]))), [pages])

  // Selected as lists, so that only a change of what the rows show renders them again.
  const userOf = ({ users }: GatewayState, id?: Snowflake | null) => (id ? (named.get(id) ?? users[id]) : undefined)
  const actors = useGatewayStore(useShallow((state) => entries.map(({ actorId }) => userOf(state, actorId))))
  const people = useGatewayStore(
    useShallow((state) => targets.map(({ kind, id }) => (kind === 'user' ? userOf(state, id) : undefined))),
  )
  const names = useGatewayStore(useShallow((state) => targets.map((target) => currentName(state, target))))

  return useMemo(() => {
    const userName = (user: User | undefined) => user?.displayName ?? t('audit.unknownUser')
    const targetText = ({ kind, id, hint }: AuditTarget, index: number): string => {
      const name = names[index] ?? hint
      switch (kind) {
        case 'user':
          return id ? userName(people[index]) : '—'
        case 'role':
          // The name of everybody's role already begins with "@".
          return `@${(name ?? t('audit.deletedRole')).replace(/^@/, '')}`
        case 'channel':
          return `#${name ?? t('audit.deletedChannel')}`
        case 'invite':
          return hint ? (isStreaming ? maskInviteLink(hint) : hint) : '—'
        case 'community':
          return name ?? ''
        default:
          return hint ?? id ?? '—'
      }
    }
    return entries.map((entry, index) => ({
      entry,
      actor: actors[index],
      actorName: entry.actorId ? userName(actors[index]) : t('audit.system'),
      target: targetText(targets[index]!, index),
    }))
  }, [entries, targets, actors, people, names, isStreaming, t])
}

/**
 * Everybody whose actions have been shown since the section was opened. People who are filtered out stay in the list,
 * so that they can be chosen next.
 */
export function useSeenActors(rows: readonly AuditRow[]): User[] {
  const [seen, setSeen] = useState<ReadonlyMap<Snowflake, User>>(new Map())
  const met = rows.flatMap(({ actor }) => (actor && !seen.has(actor.id) ? [[actor.id, actor] as const] : []))
  if (met.length > 0) setSeen(new Map([...seen, ...met]))
  return useMemo(() => [...seen.values()].sort((a, b) => compareNames(a.displayName, b.displayName)), [seen])
}
