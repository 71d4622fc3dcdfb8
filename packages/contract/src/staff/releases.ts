/** The desktop apps that the platform announces, and the oldest one that it still lets in. */
import type { ApprovalRequest } from './governance'

export interface ReleaseDownload {
  /** Ends with the installer's file name. */
  url: string | null
  /** Bytes. */
  size?: number | null
  sha256?: string | null
}

/** GET /staff/releases */
export interface StaffReleases {
  latestVersion: string | null
  /** Apps below it have to update before they start: the override, else what the server is set to. */
  effectiveMinVersion: string
  envMinVersion: string
  minVersionOverride: string | null
  downloads: { win: ReleaseDownload; winArm64: ReleaseDownload; mac: ReleaseDownload }
  /** Where installed apps look for updates. */
  updateFeedUrl: string | null
  pendingApproval: ApprovalRequest | null
}

export const RELEASE_VERSION_PATTERN = /^\d{1,4}\.\d{1,4}\.\d{1,6}$/

const numbersOf = (version: string): readonly number[] =>
  /^(\d+)\.(\d+)\.(\d+)$/.exec(version.trim())?.slice(1).map(Number) ?? [-1, -1, -1]

/** −1 when the first is the older one, 1 when it is the newer. What cannot be read is older than everything else. */
export function compareReleaseVersions(first: string, second: string): -1 | 0 | 1 {
  const others = numbersOf(second)
  for (const [place, number] of numbersOf(first).entries()) {
    const other = others[place]!
    if (number !== other) return number < other ? -1 : 1
  }
  return 0
}
