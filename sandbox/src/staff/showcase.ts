/** The communities that the staff have picked for Discover. */
import type { Platform } from '../platform'
import type { CommunityState, World } from '../state'

/** In the picked order. */
export function showcased(world: World): CommunityState[] {
  return world.staff.setting('discoveryShowcase').communityIds.flatMap((id) => {
    const community = world.communities.get(id)
    return community?.discoverable ? [community] : []
  })
}

/** Removes communities that have left Discover, which makes room for others. */
export function clearShowcase({ world, staff }: Platform) {
  const stored = world.staff.stored.get('discoveryShowcase')
  if (!stored) return
  const old = world.staff.setting('discoveryShowcase')
  const value = { communityIds: showcased(world).map(({ id }) => id) }
  if (value.communityIds.length === old.communityIds.length) return
  world.staff.stored.set('discoveryShowcase', { ...stored, value })
  const target = { type: 'SETTING', id: 'discoveryShowcase', label: 'discoveryShowcase' } as const
  staff.log(null, 'SETTING_UPDATE', target, { old, new: value })
}
