/** The desktop versions that the platform announces, and the oldest one that may still connect. */
import type { ApprovalRequest } from '@kelva/contract/staff/governance'
import { compareReleaseVersions, type StaffReleases } from '@kelva/contract/staff/releases'
import type { Platform } from '../platform'
import { conflict, invalid } from '../refusals'
import type { Account } from '../state'
import type { Target } from './state'

const TARGET: Target = { type: 'SETTING', id: 'desktop', label: 'desktop' }
/** Lets every app in. */
const NO_MINIMUM = '0.0.0'

/** The first version of this desktop host. The local platform publishes no installers of it. */
const ANNOUNCED: Pick<StaffReleases, 'latestVersion' | 'downloads' | 'updateFeedUrl'> = {
  latestVersion: '0.1.0',
  downloads: { win: { url: null }, winArm64: { url: null }, mac: { url: null } },
  updateFeedUrl: process.env.KELVA_UPDATE_FEED_URL || null,
}

const overrideOf = ({ world }: Platform) => world.staff.setting('desktop').minVersion

/** What the public configuration says; null where every app may start. */
export const minVersionOf = (platform: Platform) => overrideOf(platform) ?? platform.desktopMinVersion

export const releasesView = (platform: Platform, viewer: Account): StaffReleases => ({
  ...ANNOUNCED,
  effectiveMinVersion: minVersionOf(platform) ?? NO_MINIMUM,
  envMinVersion: platform.desktopMinVersion ?? NO_MINIMUM,
  minVersionOverride: overrideOf(platform),
  pendingApproval: platform.staff.pendingFor(TARGET.type, TARGET.id, viewer),
})

/** Asks a second person for another minimum; null goes back to what the server is set to. */
export function requestMinVersion(
  platform: Platform,
  actor: Account,
  version: string | null,
  reason: string,
): { approval: ApprovalRequest } {
  const { world, staff } = platform
  if (version && ANNOUNCED.latestVersion && compareReleaseVersions(version, ANNOUNCED.latestVersion) > 0) {
    throw invalid('En düşük sürüm son sürümden yüksek olamaz.', 'version')
  }
  if (staff.pendingFor(TARGET.type, TARGET.id, actor)) throw conflict('Onay bekleyen bir sürüm isteği var.')
  return staff.hold(actor, {
    action: 'DESKTOP_MIN_VERSION_SET',
    target: TARGET,
    payload: { version },
    reason,
    carryOut: () => {
      const old = overrideOf(platform)
      const value = { minVersion: version }
      world.staff.stored.set('desktop', { value, updatedAt: world.iso(), updatedBy: actor.user.id })
      staff.log(actor, 'DESKTOP_MIN_VERSION_SET', TARGET, { reason, old, new: version })
    },
  })
}
