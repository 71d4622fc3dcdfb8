import type { Relationship, Snowflake, User, UserPresence } from '@kelva/contract/records'
import { useState } from 'react'
import { shallow } from 'zustand/shallow'
import { type GatewayState, useGatewayStore } from '../realtime/store'

type ById<Item> = Readonly<Record<Snowflake, Item>>

export interface RelatedPeople {
  relationships: ById<Relationship>
  users: ById<User>
  presences: ById<UserPresence>
}

/**
 * What the lists of friends are made of. Every person of the platform passes through the store, but the caller is
 * rendered again only for those with whom the user has a relationship.
 */
export function useRelatedPeople(): RelatedPeople {
  const relationships = useGatewayStore((state) => state.relationships)
  const users = useGatewayStore(useState(() => relatedRecords('users'))[0])
  const presences = useGatewayStore(useState(() => relatedRecords('presences'))[0])
  return { relationships, users, presences }
}

/** A selector that returns the same object until one of the records in it changes. */
function relatedRecords<Key extends 'users' | 'presences'>(key: Key) {
  let last: Pick<GatewayState, Key | 'relationships'> | null = null
  let records = {} as GatewayState[Key]
  return (state: GatewayState): GatewayState[Key] => {
    if (state[key] === last?.[key] && state.relationships === last.relationships) return records
    last = state
    const next = {} as GatewayState[Key]
    for (const id in state.relationships) if (state[key][id]) next[id] = state[key][id]
    if (!shallow(records, next)) records = next
    return records
  }
}
