/*
 * Checks which membership `shownMembership` picks, with one small profile and one reader's state
 * for all cases. Communities 1 to 3 are shared; 4 is known only to the reader.
 */
import type { UserProfile } from '@kelva/contract/profiles'
import { expect, test } from 'vitest'
import type { GatewayState } from '../../../core/realtime/store'
import { shownMembership } from './sharedPlaces'

const place = (id: string) => ({ id, name: `Place ${id}`, iconUrl: null, iconArt: null })
/**
 * The id doubles as the month, so '3' joined on 2026-03-01; this works for single digits only.
 */
const member = (communityId: string) => ({ communityId, joinedAt: `2026-0${communityId}-01`, nickname: null })
const profile = {
  user: { id: '2' },
  member: null,
  mutualCommunities: ['1', '2', '3'].map(place),
  mutualMemberships: ['1', '2', '3'].map(member),
} as unknown as UserProfile
/**
 * Of the shared communities, 3 comes first in this order. Community 4 stands before 1 but is not
 * shared, so it must be passed over.
 */
const state = {
  me: { id: '9' },
  communityOrder: ['3', '4', '1'],
  communities: { 4: { ...place('4'), member: member('4') } },
} as unknown as GatewayState

test.each([
  ['the community one came from', '2', profile, '2'],
  ['the first one in the rail that both share', null, profile, '3'],
  ['the same, when the person has left the one one came from', '4', profile, '3'],
  ['of oneself, the own membership', '4', { ...profile, user: { id: '9' } } as UserProfile, '4'],
  ['nothing, when nothing is shared', null, { ...profile, mutualCommunities: [], mutualMemberships: [] }, undefined],
])('a profile shows since when somebody is a member of %s', (_, openedFrom, shown, communityId) => {
  expect(shownMembership(shown, openedFrom, state)?.community.id).toBe(communityId)
})
