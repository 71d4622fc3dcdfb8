// @vitest-environment node
import type { Community, PublicUser } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { names, north, signIn } from './testPlatform'

/** The names of all fields that the contract gives a record; the compiler reports a missing one. */
type Fields<Data> = Record<keyof Data, string>

/**
 * Only the keys count, since the test looks them up with `in`; the empty values are never read.
 * Optional fields of the contract have to be listed as well.
 */
const COMMUNITY: Fields<Community> = {
  ...{ id: '', name: '', slug: '', description: '', iconUrl: '', iconArt: '', bannerUrl: '', bannerArt: '' },
  ...{ verified: '', memberCount: '', onlineCount: '', activeEventsCount: '', upcomingEventsCount: '', ownerId: '' },
  ...{ systemChannelId: '', defaultNotifications: '', emojis: '', member: '' },
  ...{ roles: '', channels: '', voiceStates: '', recordings: '' },
}
const USER: Fields<PublicUser> = {
  ...{ id: '', username: '', displayName: '', avatarUrl: '', avatarArt: '', bannerUrl: '', bannerArt: '' },
  ...{ accentColor: '', flags: '', bot: '', deactivated: '' },
}

test('members get what the contract names, and nothing else that the platform knows', async () => {
  const [deniz, ece, ada] = await Promise.all([signIn('deniz'), signIn('ece'), signIn('ada')])
  await deniz.call('PATCH', `/communities/${north().id}`, { description: 'Yeni' })
  await ece.settle()
  const [update] = ece.events('COMMUNITY_UPDATE')
  expect(update).toMatchObject({ id: north().id, description: 'Yeni' })
  const joined = await ada.call<Community>(
    'POST',
    `/discovery/communities/${names.communities['Piksel Atölyesi']!.slug}/join`,
  )
  expect(joined.status).toBe(200)

  // Collects the field names that `fields` lacks: a record with `id` and `key`, held against USER,
  // gives `['key']`. Fields that a record leaves out are not reported, so optional ones may be
  // absent.
  const foreign = (records: readonly object[], fields: object) =>
    records.flatMap((record) => Object.keys(record)).filter((field) => !(field in fields))
  // Takes in both ways by which a member receives a community: in READY, and as the answer to
  // joining. The update joins them below, where its fields are checked against the same list.
  const communities = [...ece.ready.communities, joined.body]
  expect(foreign([...communities, update], COMMUNITY)).toEqual([])
  expect(foreign([...ece.ready.users, ...communities.map(({ member }) => member.user)], USER)).toEqual([])
})
